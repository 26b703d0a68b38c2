#include "game/foundation/localization.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/scenes.h"
#include "engine/store/json.h"
#include "engine/store/json_document.h"
#include "engine/store/preferences.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

COMPONENT(LocalizationManager)

namespace StringTable {
namespace {
struct LanguageFile {
    std::vector<Language> languages;
    FIELDS(languages)
};

struct State {
    std::vector<Language> languages;
    std::string code;
    std::map<std::string, std::string, std::less<>> texts;
    std::vector<std::string> told;
};

void Fill(State& state, const std::string& code) {
    state.code = code;
    state.texts.clear();
    // A file for the full code, e.g. "pt-BR", takes precedence over one for the language.
    const auto read = [](const std::string& name) { return Files::Read(Files::Assets() / "text" / (name + ".json")); };
    auto text = read(code);
    if (!text) text = read(code.substr(0, 2));
    const JsonDocument document = text ? Json::Parse(*text) : JsonDocument();
    if (!document.is_object()) Log::Error("text/{}.json can't be read", code);
    else
        for (const auto& [key, value] : document.items())
            if (value.is_string()) state.texts[key] = value.get<std::string>();
}

State& Get() {
    static State& state = [&]() -> State& {
        State& made = *new State();
        LanguageFile file;
        Json::ReadAsset("text/languages.json", file);
        made.languages = std::move(file.languages);
        Fill(made, "en-US");
        return made;
    }();
    return state;
}
}

const std::vector<Language>& Languages() { return Get().languages; }
const std::string& Code() { return Get().code; }
const std::map<std::string, std::string, std::less<>>& Texts() { return Get().texts; }

Event<>& onChanged() {
    static Event<> event;
    return event;
}

bool Load(std::string_view code) {
    State& state = Get();
    if (std::ranges::find(state.languages, code, &Language::code) == state.languages.end()) return false;
    if (state.code != code) Fill(state, std::string(code));
    onChanged()();
    return true;
}

std::string Text(std::string_view key) {
    State& state = Get();
    const auto found = state.texts.find(key);
    if (found != state.texts.end()) return found->second;
    if (!key.empty() && std::ranges::find(state.told, key) == state.told.end()) {
        state.told.emplace_back(key);
        Log::Warning("There is no text for \"{}\" in {}", key, state.code);
    }
    return std::string(key);
}

std::string DeviceCulture() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) { // uses the first one that is set
        const char* language = std::getenv(variable);
        if (!language || !*language) continue;
        const auto found =
            std::ranges::find(Languages(), std::string(language).substr(0, 2), [](const Language& each) { return each.code.substr(0, 2); });
        return found == Languages().end() ? std::string() : found->code;
    }
    return {};
}

namespace {
const Language& Current() {
    static const Language english;
    for (const Language& each : Languages())
        if (each.code == Code()) return each;
    return english;
}
}

std::string ShortDate(DateTime date) {
    const std::string& pattern = Current().date;
    std::string text;
    for (size_t i = 0; i < pattern.size();) {
        const char letter = pattern[i];
        const size_t width = std::min(pattern.find_first_not_of(letter, i), pattern.size()) - i;
        i += width;
        if (letter != 'D' && letter != 'M' && letter != 'Y') {
            text.append(width, letter);
            continue;
        }
        const std::string number = std::to_string(letter == 'D' ? date.Day() : letter == 'M' ? date.Month() : date.Year());
        text += std::string(width - std::min(width, number.size()), '0') + number;
    }
    return text;
}

std::string TwoDecimals(double value) {
    const int64_t hundredths = std::llround(std::abs(value) * 100);
    return Format("{}{}{}{}{}", value < 0 ? "-" : "", hundredths / 100, Current().decimalPoint, hundredths / 10 % 10, hundredths % 10);
}

std::string Number(float value) {
    std::string text = ToText(value);
    if (const size_t point = text.find('.'); point != std::string::npos) text.replace(point, 1, Current().decimalPoint);
    return text;
}
}

LocalizationManager& LocalizationManager::instance() {
    static Ref<LocalizationManager> current;
    if (current) return *current;
    current = &SceneObject::Create("_localizationManager").Add<LocalizationManager>();
    StringTable::Load(current->LoadLanguageCode());
    return *current;
}

std::string LocalizationManager::LoadLanguageCode() const {
    const auto& languages = StringTable::Languages();
    const std::string saved = Preferences::GetText(keyForSaving);
    if (std::ranges::find(languages, saved, &Language::code) != languages.end()) return saved;
    const std::string device = StringTable::DeviceCulture();
    return device.empty() ? "en-US" : device;
}

void LocalizationManager::SaveLanguageCode(const std::string& code) const { Preferences::SetText(keyForSaving, code); }

void LocalizationManager::SaveNextAvailableLanguage(bool apply) {
    const auto& languages = StringTable::Languages();
    if (languages.empty()) return;
    const auto current = std::ranges::find(languages, StringTable::Code(), &Language::code);
    const std::string next = current == languages.end() || current + 1 == languages.end() ? languages.front().code : (current + 1)->code;
    SaveLanguageCode(next);
    if (apply) StringTable::Load(next);
}

void LocalizationManager::SaveNextAvailableLanguage(const std::string& language) {
    const auto& languages = StringTable::Languages();
    if (std::ranges::find(languages, language, &Language::code) == languages.end()) {
        Log::Error("Can't found language:{}", language);
        return;
    }
    SaveLanguageCode(language);
    StringTable::Load(language);
    Log::Info("Language selected: {}", language);
}

std::string Localizator::ByKey(std::string_view key, const std::string& value) {
    std::string text = ByKey(key);
    for (size_t star = 0; (star = text.find('*', star)) != text.npos; star += value.size()) text.replace(star, 1, value);
    return text;
}

namespace TextDecorator {
std::string DecorateTagColor(std::string_view text, std::string_view colorHex) { return Format("<color={}>{}</color>", colorHex, text); }
std::string DecorateTagSize(std::string_view text, float size) { return Format("<size={}>{}</size>", size, text); }
}
