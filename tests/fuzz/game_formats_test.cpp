#include "engine/app/script.h"
#include "engine/core/files.h"
#include "engine/device/server_config.h"
#include "engine/net/codec.h"
#include "engine/scene/routine.h"
#include "engine/store/json.h"
#include "engine/store/json_document.h"
#include "game/ai/car_behaviour_tree.h"
#include "game/contracts/purchases.h"
#include "game/data/config/levels.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/repair.h"
#include "game/data/progress/shop.h"
#include "game/places/level_layout.h"
#include "game/services/server_query.h"
#include "game/services/servers_configs.h"
#include "tests/fuzz/fuzz.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <regex>

/// Documents that the configuration server sends.
TEST(Fuzz, RemoteDocuments) {
    using Sku = Contracts::Purchaser_v2::Type;
    const std::vector<std::string> documents = {
        R"({"CountFinishLevelsFromShowInterstitial": 4, "CountVideosToInterstitial": 3})",
        R"({"items": [{"typeSku": "Rubies1", "minutesDelayToNext": 30}, {"typeSku": 31, "minutesDelayToNext": 5}]})",
        R"({"items": [{"carType": "GATOR", "showSpecOfferAtUpgradeLevel": 5}]})",
        R"({"linkToNewGame": "https://example.org", "dateStartMoveProgress": "31.01.2024"})",
        R"({"special_offer": [{"typeSku": "vip", "isPopular": true, "salePercent": 20, "savePercent": 10.5, "timeHourToHide": 24,
            "timeHourToNextCanShow": 48}]})"};
    Play play;
    Fuzz(documents, [](const std::string& text) {
        GameContantServerConig::TakeInfo(text);
        ServersConfigs::TakeRepeatOffers(text);
        ServersConfigs::TakeSpecOfferEventUpgradeCar(text);
        ServerConfigManager::TakePremiumShopSpecOffers(text);
        LoadConfigMoveProgresToNewGame::Take(text);
        for (const auto& offer : Progress::cachedData().repeatOffersConfig.items)
            Expect(offer.minutesDelayToNext >= 0, "the delay of an offer is negative");
        const auto vip = Progress::premShop().GetSpecOfferCached(Sku::VIP);
        Expect(vip->hourToHide >= 0 && vip->hourToHide < 1e6, "the duration of an offer is invalid");
        Expect(vip->savedPercent >= 0 && vip->savedPercent <= 100, "the discount of an offer is invalid");
    });
    play.Open("map_v3");
    play.Run(1);
    Configs::Reload();
}

TEST(Fuzz, CloudMessages) {
    using namespace Tarvolo_Cloud_Save;
    const ServerQuery reply{RequestKeys::CLOUDSAVEISLOADED, Json::Write(UserCloudSave{"user", R"({"game": {}})", "project", DateTime(2026, 1, 2)})};
    const std::string key = *Codec::FromHex(ServerConfig::Get().cloudKey), vector = *Codec::FromHex(ServerConfig::Get().cloudVector);
    Fuzz({Json::Write(reply), Pack(reply)}, [&](const std::string& text) {
        Unpack(text);
        const auto query = Unpack(*Codec::Encrypt(Codec::Deflate(Codec::ToUtf16(text)), key, vector));
        if (!query) return;
        UserCloudSave save;
        std::string reason;
        Json::ReadExternal(query->data.value_or(""), save, reason);
        Expect(Unpack(Pack(*query)).has_value(), "the query can't be sent again");
    });
}

/// Layouts are downloaded while the game runs, so they may arrive damaged.
TEST(Fuzz, Layouts) {
    Play play;
    const JsonDocument row = {{"dress", {"bridge"}}, {"flip", 1}};
    auto samples = AssetsBelow("levels/layouts", ".json", 12'000);
    samples.push_back(std::regex_replace(samples.at(0), std::regex("\"start\":[^\\]]*\\],"), "")); // a layout without a start
    Fuzz(samples, [&](const std::string& text) {
        std::optional<LevelLayout> layout;
        try {
            layout.emplace(row, text);
        } catch (const std::exception&) { // allowed: the game would download the layout again
            return;
        }
        layout->Start();
        layout->Pits();
        layout->Rails();
        layout->Route("main");
        for (const char* marker : {"traps", "boosts", "posts", "spots", "pads", "spawn", "boxes3", "civils", "teams", "stands"})
            layout->Spots(marker);
        for (const auto& region : layout->ground) region.Distance({1, 0, 1});
    });
}

TEST(Fuzz, Levels) {
    const auto read = [](const char* name) { return Json::Parse(*Files::Read(Files::Assets() / "levels" / name)); };
    JsonDocument few = read("levels.json"), waves = read("waves.json");
    auto& rows = few["levels"].get_ref<JsonDocument::array_t&>();
    rows.erase(rows.begin() + 4, rows.end());
    const std::string wholeRows = few.dump(), wholeWaves = waves.dump();
    Fuzz({wholeRows, wholeWaves, "{}", R"({"levels": [5]})"}, [&](const std::string& text) {
        LevelsConfig config;
        config.stars = LevelsConfig::Instance().stars;
        config.ReadRows(text, wholeWaves);
        config.ReadRows(wholeRows, text);
        for (const auto& pack : config.Packs)
            for (const auto& level : pack.Levels) {
                Expect(level.MaxEnemyOnLevel >= 0 && level.LevelMission.TargetCount >= 0, "a level has a negative count");
                for (const auto& wave : level.Waves) Expect(wave.EnemyCount >= 0 && wave.SecToStartWave >= 0, "a wave has a negative count or time");
            }
    });
}

TEST(Fuzz, BehaviorTrees) {
    const std::string plain = R"({"nodes": [["RootNode"], ["ValueComparerNode", 2], ["FloatValueNode", 5], ["FloatValueNode", 3], ["SelectorNode", 2],
        ["RepeateFramesToActionNode", 2]], "edges": [[0, 0, 1, 0], [2, 0, 1, 1], [3, 0, 1, 2], [1, 0, 4, 0], [4, 0, 5, 0]]})";
    auto samples = AssetsBelow("ai", ".json");
    samples.push_back(plain);
    samples.push_back(R"({"nodes": [["SelectorNode", 2147483647]], "edges": [[0, 0, 0, 0]]})");
    Fuzz(samples, [&](const std::string& text) {
        CarBehaviourTree tree;
        if (!tree.Parse("damaged", text)) return;
        const auto copy = tree.Clone();
        copy->Init(std::make_shared<BehaviourTree::RuntimeValuesManager>());
    });
}

/// Scripts for the `--do` option.
TEST(Fuzz, Scripts) {
    Play play;
    Fuzz({"wait 0.1; press Button; tap 20,30; key Left 0.1; type Jo; seed 5", "give ruby 5; upgrade 2; carry Bomb 1 2; meet raider 3; stand 1 2 90",
          "forget Garage_Boxes; film a 0.1; shot b.png; open flat; drive; weigh",
          "upgrade 2147483647; meet 2147483647; give Ruby 2147483647; give Ruby 2147483647"},
         [&](const std::string& text) {
             Routines::Start(nullptr, FollowScript(text));
             play.Frames(5);
             Routines::Clear(); // stops recordings, which outlive their script
             ClampValues();     // as at every start; repeated `give` steps would cause an overflow
         });
}
