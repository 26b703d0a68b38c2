#include "game/arena/nick_names.h"

#include "engine/core/files.h"
#include "engine/store/json.h"
#include "game/contracts/service_hooks.h"
#include "game/foundation/custom_extensions.h"
#include "game/foundation/try_your_luck.h"

#include <algorithm>
#include <array>

namespace NickNamesController {
namespace {
using Names = std::vector<std::string>;

const bool generates = ServiceHooks::Get().generateNickNames.SetHandler(GenerateNickNames);

Names DefaultNames(int count) {
    Names names;
    for (int i = 0; i < count; ++i) {
        const std::string number = std::to_string(Random::Range(0, 9'999'999));
        names.push_back("player" + std::string(7 - number.size(), '0') + number);
    }
    return names;
}

/// Takes random names from the pool until one isn't in use yet. Returns nothing when the pool is empty.
std::optional<std::string> Draw(Names& pool, const Names& taken) {
    while (!pool.empty()) {
        const size_t index = size_t(Random::Range(0, int(pool.size())));
        std::string name = std::move(pool[index]);
        pool.erase(pool.begin() + std::ptrdiff_t(index));
        if (std::ranges::find(taken, name) == taken.end()) return name;
    }
    return std::nullopt;
}

std::string AddYearToNickName(const std::string& name) {
    const std::string year = std::to_string(Random::Range(1970, 2010)).substr(2);
    switch (Random::Range(0, 4)) {
    case 0: return name + year;
    case 1: return name + "_" + year;
    case 2: return year + name + year;
    default: return year + "_" + name + "_" + year;
    }
}

Names NamesWithYearOfBirth(int tries, int chance) {
    Names names, pool = LoadList(ListType::NickNames4);
    for (int i = 0; i < tries; ++i)
        if (TryYourLuck::TrueOrNotTrue(float(chance)))
            if (const auto name = Draw(pool, names)) names.push_back(*name);
    std::ranges::transform(names, names.begin(), AddYearToNickName);
    return names;
}

/// Returns a copy of the first rule of that kind. The caller counts down its `amount`.
NickNamesGenerationSettings Rule(const std::vector<NickNamesGenerationSettings>& settings, GenerationSettings kind) {
    const auto found = std::ranges::find(settings, kind, &NickNamesGenerationSettings::settings);
    return found != settings.end() ? *found : NickNamesGenerationSettings{kind, 0, 0};
}
bool TryUse(NickNamesGenerationSettings& rule) {
    if (rule.amount <= 0 || !TryYourLuck::TrueOrNotTrue(float(rule.chance))) return false;
    --rule.amount;
    return true;
}

Names ListNames(int count, const std::vector<NickNamesGenerationSettings>& settings) {
    Names names, pool;
    for (const ListType list : {ListType::NickNames1, ListType::NickNames2, ListType::NickNames3, ListType::NickNames5})
        for (std::string& name : LoadList(list)) pool.push_back(std::move(name));
    while (int(names.size()) < count) {
        const auto name = Draw(pool, names);
        if (!name) break;
        names.push_back(*name);
    }
    auto underlines = Rule(settings, GenerationSettings::WithUnderlines), country = Rule(settings, GenerationSettings::WithCountry);
    const Names countries = LoadList(ListType::Countries);
    for (std::string& name : names) {
        if (TryUse(underlines)) name = "_" + name + "_";
        else if (!countries.empty() && TryUse(country)) name += "_" + CustomExtensions::Random(countries);
    }
    return names;
}
}

Names LoadList(ListType listType) {
    static constexpr std::array Files = {"NickNames", "NickNames_2", "NickNames_3", "NickNames_4", "NickNames_5", "NickNames_Country"};
    Names names;
    if (size_t(listType) < Files.size()) Json::ReadAsset(std::string("Json/") + Files[size_t(listType)] + ".json", names);
    return names;
}

Names GenerateNickNames(int value, const std::vector<NickNamesGenerationSettings>& settings) {
    Names names;
    const auto open = [&] { return std::max(0, value - int(names.size())); };
    const auto add = [&](const Names& more) { names.insert(names.end(), more.begin(), more.end()); };
    // If there are several rules for default names, or for names with a year of birth, the last one applies.
    std::vector<NickNamesGenerationSettings> last(settings.rbegin(), settings.rend());
    const auto numbers = Rule(last, GenerationSettings::DefaultNickName), years = Rule(last, GenerationSettings::WithYearOfBirth);
    add(DefaultNames(std::min(numbers.amount, open())));
    add(NamesWithYearOfBirth(std::min(years.amount, open()), years.chance));
    add(ListNames(open(), settings));
    add(DefaultNames(open()));
    return TryYourLuck::Shuffle(names);
}
}
