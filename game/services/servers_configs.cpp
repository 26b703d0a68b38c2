#include "game/services/servers_configs.h"

#include "engine/core/log.h"
#include "engine/store/json_document.h"
#include "game/contracts/game_states.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/contracts/shop.h"
#include "game/data/config/cars.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/shop.h"
#include "game/services/network_helper.h"
#include "game/shell/game.h"

#include <cmath>

namespace {
const Subscription atOffers = ServiceHooks::Get().onFetchOffers.AddForever([] {
    LoadConfigMoveProgresToNewGame::Load();
    ServersConfigs::UpdateRepeatOffers();
    ServersConfigs::UpdateSpecOfferEventUpgradeCar();
});
const Subscription atShop = ServiceHooks::Get().onFetchShop.AddForever([] {
    ServerConfigManager::TryLoadJSON_PremiumShopSpecOffers();
    ServerConfigManager::UseLocalSpecOffersEventsConfig();
});
const bool fetches = ServiceHooks::Get().fetchConstants.SetHandler(GameContantServerConig::LoadInfo);

/// Reads a number that may also be written as a string or boolean; null counts as 0. Throws for anything else.
double ToNumber(const JsonDocument& value) {
    if (value.is_null()) return 0;
    if (value.is_boolean()) return value.get<bool>();
    if (value.is_number()) return value.get<double>();
    const auto number = value.is_string() ? ParseDouble(value.get_ref<const std::string&>()) : std::nullopt;
    if (!number) throw std::invalid_argument(value.dump().substr(0, 60) + " is no number");
    return *number;
}
int ToWhole(const JsonDocument& value) {
    const double number = std::nearbyint(ToNumber(value)); // rounds halves to even
    return int(Json::Within(-2e9, 2e9, number));
}
/// Limit for durations in the server's documents: larger ones would lead to invalid dates.
constexpr int MaxHours = 100'000;
/// Finds an enum value by its name, ignoring case, or by its number.
template<NamedEnum T> T ToEnum(const JsonDocument& value) {
    const std::string text = value.is_string() ? ToLower(value.get<std::string>()) : ToText(int64_t(ToWhole(value)));
    for (const auto& member : EnumTableOf(T{}).Members())
        if (ToLower(member.name) == text || ToText(int64_t(member.value)) == text) return T(member.value);
    throw std::invalid_argument("\"" + text + "\" is unknown");
}

JsonDocument ParseObject(const std::string& text) {
    std::string reason = "it is no object";
    JsonDocument document = Json::Parse(text, &reason);
    if (!document.is_object()) throw std::invalid_argument(reason);
    return document;
}
/// A missing member counts as null.
JsonDocument Member(const JsonDocument& object, const char* name) { return object.contains(name) ? object.at(name) : JsonDocument(); }

/// Calls `read` for each row of the list `name`. Logs and skips rows that can't be read.
template<class Read> void ReadRows(const JsonDocument& document, const char* name, Read&& read) {
    for (const JsonDocument& row : document.at(name).get_ref<const JsonDocument::array_t&>()) {
        try {
            read(row);
        } catch (const std::exception& error) {
            Log::Info("A row of \"{}\" is left out: {}", name, error.what());
        }
    }
}

/// Parses the text and calls `use` with the document. Returns false when there is no text or either step fails.
bool Use(const std::optional<std::string>& text, const std::function<void(const JsonDocument&)>& use) {
    if (!text) return false;
    try {
        use(ParseObject(*text));
        return true;
    } catch (const std::exception& error) {
        Log::Info("exception {}", error.what());
        return false;
    }
}

float Limit() { return GameConstants::Instance().MaxTimeLoadServerConfig; }
}

namespace ServersConfigs {
void UpdateRepeatOffers() { NetworkHelper::GetString("/admin/project/getconfig/15/279/RepeatOffers.json", Limit(), TakeRepeatOffers); }
void TakeRepeatOffers(const std::optional<std::string>& text) {
    RepeatOffersConfig::Data data;
    const bool ok = Use(text, [&](const JsonDocument& document) {
        ReadRows(document, "items", [&](const JsonDocument& row) {
            data.items.push_back(
                {ToEnum<Contracts::Purchaser_v2::Type>(row.at("typeSku")), Json::Within(0, MaxHours * 60, ToWhole(row.at("minutesDelayToNext")))});
        });
    });
    Progress::cachedData().repeatOffersConfig = ok ? data : RepeatOffersConfig::Instance().data;
}

void UpdateSpecOfferEventUpgradeCar() {
    NetworkHelper::GetString("/admin/project/getconfig/15/281/specOfferEventUpgradeCar.json", Limit(), TakeSpecOfferEventUpgradeCar);
}
void TakeSpecOfferEventUpgradeCar(const std::optional<std::string>& text) {
    SpecOfferEventUpgradeCarConfig::Data data;
    const bool ok = Use(text, [&](const JsonDocument& document) {
        ReadRows(document, "items", [&](const JsonDocument& row) {
            data.cars.push_back({ToEnum<Cars>(row.at("carType")), ToWhole(row.at("showSpecOfferAtUpgradeLevel"))});
        });
    });
    Progress::cachedData().specOfferEventUpgradeCarConfig = ok ? data : SpecOfferEventUpgradeCarConfig::Instance().data;
}
}

namespace GameContantServerConig {
void LoadInfo(std::function<void()> done) {
    NetworkHelper::GetString("/admin/project/getconfig/15/286/GameConstants.json", Limit(),
                             [done = std::move(done)](const std::optional<std::string>& text) {
                                 TakeInfo(text);
                                 done();
                             });
}
void TakeInfo(const std::optional<std::string>& text) {
    Use(text, [](const JsonDocument& document) {
        const char* key = "CountFinishLevelsFromShowInterstitial";
        if (document.contains(key)) GameConstants::Instance().NeedWatchVideoForInterstitial = ToWhole(document.at(key));
    });
}
}

namespace ServerConfigManager {
namespace {
void ReadOffer(const JsonDocument& row) {
    if (!row.at("typeSku").is_string()) throw std::invalid_argument("typeSku is no text");
    const auto type = ToEnum<Contracts::Purchaser_v2::Type>(row.at("typeSku"));
    if (type == Contracts::Purchaser_v2::Type::none) return;
    const bool isPopular = ToWhole(Member(row, "isPopular")) == 1;
    const auto percent = [&](const char* name) { return float(Json::Within(0.0, 100.0, ToNumber(Member(row, name)))); };
    const auto hours = [&](const char* name) { return Json::Within(0, MaxHours, ToWhole(Member(row, name))); };
    const float salePercent = percent("salePercent"), savedPercent = percent("savePercent");
    const int hourToHide = hours("timeHourToHide"), hourToNextCanShow = hours("timeHourToNextCanShow");
    Progress::PremiumShop::SpecOfferCached& offer = *Progress::premShop().GetSpecOfferCached(type);
    offer.isPopular = isPopular;
    offer.salePercent = salePercent;
    offer.savedPercent = savedPercent;
    offer.hourToHide = hourToHide;
    offer.hourToNextCanShow = hourToNextCanShow;
}

void OnCompleateLoadJSON_PremiumShop(const JsonDocument& document) {
    ReadRows(document, "special_offer", ReadOffer);
    Log::Info("OnCompleateLoadJSON_PremiumShop");
    const bool hasShop = Game::currentGameScene == Game::Scenes::Map || Game::currentGameScene == Game::Scenes::Garage;
    if (hasShop && Shop()) Shop()->ReInitSpecialOffers();
}
}

void TryLoadJSON_PremiumShopSpecOffers() { NetworkHelper::GetString("/admin/project/getconfig/15/176/setting.json", 0, TakePremiumShopSpecOffers); }
void TakePremiumShopSpecOffers(const std::optional<std::string>& text) {
    if (Use(text, OnCompleateLoadJSON_PremiumShop)) return;
    Log::Info("OnFailLoadJSON_PremiumShop");
    UseLocalSpecOffersEventsConfig();
}

void UseLocalSpecOffersEventsConfig() {
    using Cached = Progress::PremiumShop::SpecOfferEventCached;
    const auto& config = SpecOffersEventsToShowConfig::Instance();
    auto& events = Progress::premShop().specOfferEventsCacheds;
    events.clear();
    const auto add = [&](Cached::TypeSpecOfferEvent type, int targetVal, int needCurrentCarId, const auto& specOffers) {
        const auto& event = events.emplace_back(std::make_shared<Cached>());
        event->type = type;
        event->targetVal = targetVal;
        event->needCurrentCarId = needCurrentCarId;
        event->specOffers = specOffers;
    };
    for (const auto& row : config.starsEvents) add(Cached::TypeSpecOfferEvent::Stars, row.countStars, Cached().needCurrentCarId, row.specOffers);
    for (const auto& row : config.failLevelsEvents)
        add(Cached::TypeSpecOfferEvent::FailLevels, row.countFailLevels, row.needCurrentCarId, row.specOffers);
}
}

namespace LoadConfigMoveProgresToNewGame {
namespace {
/// Reads a date like 31.01.2024, day first.
DateTime ReadDate(const std::string& text) {
    const auto day = ParseInt(text.substr(0, 2)), month = text.size() == 10 ? ParseInt(text.substr(3, 2)) : std::nullopt;
    const auto year = month ? ParseInt(text.substr(6)) : std::nullopt;
    const DateTime date = day && year ? DateTime(*year, *month, *day) : DateTime();
    if (!day || !year || text[2] != '.' || text[5] != '.' || date.Day() != *day || date.Month() != *month || date.Year() != *year)
        throw std::invalid_argument("\"" + text.substr(0, 60) + "\" is no date");
    return date;
}
}

void Load() { NetworkHelper::GetString("/admin/project/getconfig/15/317/setting.json", Limit(), Take); }
void Take(const std::optional<std::string>& text) {
    Use(text, [](const JsonDocument& document) {
        const DateTime start = ReadDate(document.at("dateStartMoveProgress").get<std::string>());
        const JsonDocument link = Member(document, "linkToNewGame");
        Game& game = Game::Instance();
        game.LinkToNewGame = link.is_string() ? link.get<std::string>() : "";
        game.TimeToStartMoveProgress = start;
        game.configFromMoveProgressLoaded = true;
    });
}
}
