#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/device/servers.h"
#include "engine/net/network.h"
#include "engine/ui/canvas.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/shop.h"
#include "game/services/servers_configs.h"
#include "game/services/tarvolo_server_panes.h"
#include "game/shell/game.h"
#include "tests/network.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

using Sku = Contracts::Purchaser_v2::Type;

namespace {
struct RemoteDocuments : testing::Test {
    Play play;

    void SetUp() override {
        ASSERT_TRUE(Servers::Start(LocalAddress()));
        Servers::Configure({.documents = Files::Data() / "documents"});
        Network::SetMaxFrameWait(20);
    }
    void TearDown() override {
        Network::SetMaxFrameWait(0);
        Servers::Configure({});
        Servers::Stop();
        Configs::Reload();
    }
    void Publish(const std::string& path, const std::string& text) {
        const auto file = Files::Data() / "documents" / "admin" / "project" / "getconfig" / path;
        std::filesystem::create_directories(file.parent_path());
        ASSERT_TRUE(Files::Write(file, text));
    }
};
}

TEST_F(RemoteDocuments, NumbersMayBeWrittenInSeveralWays) {
    struct Case {
        const char* value;
        int result;
    };
    for (const auto& [value, result] : {Case{"5", 5}, Case{"4.5", 4}, Case{"5.5", 6}, Case{"\"7\"", 7}, Case{"true", 1}, Case{"null", 0},
                                        Case{"\"x\"", 3}, Case{"99999999999", 3}, Case{"[]", 3}}) {
        GameConstants::Instance().NeedWatchVideoForInterstitial = 3;
        Publish("15/286/GameConstants.json", std::string("{\"CountFinishLevelsFromShowInterstitial\": ") + value + "}");
        bool isDone = false;
        ServiceHooks::Get().fetchConstants([&] { isDone = true; });
        EXPECT_TRUE(play.RunUntil([&] { return isDone; }));
        EXPECT_EQ(GameConstants::Instance().NeedWatchVideoForInterstitial, result) << value;
    }
}

TEST_F(RemoteDocuments, InvalidOffersOfTheServerAreReplacedWithTheGames) {
    Publish("15/279/RepeatOffers.json", R"({"items": [{"typeSku": "rubies1", "minutesDelayToNext": 30}, {"typeSku": "Rubies1"}, 7,
        {"typeSku": 31, "minutesDelayToNext": 5}, {"typeSku": 77777, "minutesDelayToNext": 5}]})");
    Publish("15/281/specOfferEventUpgradeCar.json", R"({"items": [{"carType": "GATOR", "showSpecOfferAtUpgradeLevel": 5}]})");
    Publish("15/317/setting.json", R"({"linkToNewGame": "https://example.org", "dateStartMoveProgress": "31.01.2024"})");
    RepeatOffersConfig::Instance().data.items = {{Sku::VIP, 1}};
    ServiceHooks::Get().onFetchOffers();
    const auto areLoaded = [] {
        return Game::Instance().configFromMoveProgressLoaded && !Progress::cachedData().specOfferEventUpgradeCarConfig.cars.empty();
    };
    EXPECT_TRUE(play.RunUntil(areLoaded));
    const auto& items = Progress::cachedData().repeatOffersConfig.items;
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].type, Sku::Rubies1);
    EXPECT_EQ(items[0].minutesDelayToNext, 30);
    EXPECT_EQ(int(items[1].type), 31);
    EXPECT_EQ(Game::Instance().TimeToStartMoveProgress, DateTime(2024, 1, 31));

    for (const char* bad : {"{}", "[]", "{\"items\": {}}", "<html>"}) {
        Publish("15/279/RepeatOffers.json", bad);
        ServersConfigs::UpdateRepeatOffers();
        play.Frames(3);
        ASSERT_EQ(Progress::cachedData().repeatOffersConfig.items.size(), 1u) << bad;
        EXPECT_EQ(Progress::cachedData().repeatOffersConfig.items[0].type, Sku::VIP);
    }
    Game::Instance().configFromMoveProgressLoaded = false;
    Publish("15/317/setting.json", R"({"dateStartMoveProgress": "2024-01-31"})");
    LoadConfigMoveProgresToNewGame::Load();
    play.Frames(3);
    EXPECT_FALSE(Game::Instance().configFromMoveProgressLoaded);
}

TEST_F(RemoteDocuments, TheLinkToTheNewGameIsRequestedAgainWhenNeeded) {
    SceneObject& screen = SceneObject::Create("Screen");
    screen.Add<Canvas>();
    auto& saving = *SaveCloudFromTarvoloServer::LoadPrefab(&screen.GetTransform());
    saving.Show(); // the document doesn't exist yet
    play.Run(1);
    EXPECT_FALSE(saving.Object().Find("btnDownload")->IsActive());
    saving.Hide();
    Publish("15/317/setting.json", R"({"linkToNewGame": "https://example.org", "dateStartMoveProgress": "31.01.2024"})");
    saving.Show();
    play.Run(1);
    play.Press("btnDownload");
    EXPECT_EQ(Device::TakeOpenedPages(), std::vector<std::string>{"https://example.org"});
}

TEST_F(RemoteDocuments, TheShopUsesBadgesAndTimesOfTheServer) {
    Publish("15/176/setting.json", R"({"special_offer": [
        {"typeSku": "vip", "isPopular": true, "salePercent": 20, "savePercent": "10.5", "timeHourToHide": 24, "timeHourToNextCanShow": 48},
        {"typeSku": "none", "isPopular": 1}, {"typeSku": 29}, {"typeSku": "Mega_Pack", "isPopular": 2}, {"typeSku": "Extra_Pack", "salePercent": "much"}]})");
    auto& shop = Progress::premShop();
    shop.GetSpecOfferCached(Sku::Mega_Pack)->isPopular = true;
    shop.GetSpecOfferCached(Sku::Extra_Pack)->salePercent = 5;
    ServiceHooks::Get().onFetchShop();
    play.Frames(3);
    const auto vip = shop.GetSpecOfferCached(Sku::VIP);
    EXPECT_TRUE(vip->isPopular);
    EXPECT_EQ(vip->savedPercent, 10.5f);
    EXPECT_EQ(vip->hourToHide, 24);
    EXPECT_EQ(vip->hourToNextCanShow, 48);
    EXPECT_FALSE(shop.GetSpecOfferCached(Sku::Mega_Pack)->isPopular);
    EXPECT_EQ(shop.GetSpecOfferCached(Sku::Extra_Pack)->salePercent, 5) << "an invalid row is ignored as a whole";
    const auto& config = SpecOffersEventsToShowConfig::Instance();
    EXPECT_EQ(shop.specOfferEventsCacheds.size(), config.starsEvents.size() + config.failLevelsEvents.size());
}
