#include "engine/core/text.h"
#include "engine/device/ads.h"
#include "engine/device/device.h"
#include "engine/device/game_services.h"
#include "engine/device/notifications.h"
#include "engine/device/tracking.h"
#include "engine/ui/canvas.h"
#include "game/contracts/items.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/levels.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/services/ads_banners.h"
#include "game/services/analytics_manager.h"
#include "game/services/follow_us.h"
#include "game/services/game_center.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/services/notification_wrapper.h"
#include "game/services/plugin_andoid_cross_promo.h"
#include "game/services/rate_us.h"
#include "game/shell/game.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

using EventCategoty = AnalyticsManager::EventCategoty;
using EventAction = AnalyticsManager::EventAction;

namespace {
struct Wrappers : testing::Test {
    Play play;
    const ServiceHooks answers = ServiceHooks::Get();

    Wrappers() {
        Progress::ResetProgress();
        Tracking::TakeSent();
    }
    ~Wrappers() override { ServiceHooks::Get() = answers; }
    /// Returns "name/parameter/value" of each event sent since the last call.
    static std::string Sent() {
        std::string all;
        for (const auto& event : Tracking::TakeSent()) all += Format("{}{}/{}/{}", all.empty() ? "" : " ", event.name, event.parameter, event.value);
        return all;
    }
};
}

TEST_F(Wrappers, EventsHaveTheNamesThatTheirServiceExpects) {
    AnalyticsManager::LogEvent(EventCategoty::daily_bonus, EventAction::daily_bonus, "day 3", -1);
    EXPECT_EQ(Sent(), "daily_bonus/dailybonus/day 3");
    AnalyticsManager::LogEventFA("com.tarvolo.keys_pack_discount", "daily bonus", "day 3,5");
    EXPECT_EQ(Sent(), "keys_pack_dis/daily_bonus/day_3_5");
    AnalyticsManager::LogEventFA("shop_click", "", "ignored");
    EXPECT_EQ(Sent(), "shop_click//");

    // Unique events are sent only once. A skipped tutorial sends none, not even later.
    const auto step = [](const char* label) {
        AnalyticsManager::TryLogEventIfUnique(EventCategoty::tutorial_flow_new, EventAction::tutorial_flow_new, label);
    };
    for (const char* label : {"start", "start", "Start"}) step(label);
    EXPECT_EQ(Sent(), "tutorial_flow_new/tutorial_flow_new/start tutorial_flow_new/tutorial_flow_new/Start");
    Progress::game().isSkippedTutorial = true;
    step("finish");
    Progress::game().isSkippedTutorial = false;
    step("finish");
    EXPECT_EQ(Sent(), "");
    for (int i = 0; i < 2; ++i) AnalyticsManager::TryLogEventIfUniqueFA("tutorial_restart");
    EXPECT_EQ(Sent(), "tutorial_restart//");

    AnalyticsHandler::Instance();
    Progress::equipments().Add(EquipmentType::Bomb, 1, 2);
    EXPECT_EQ(Sent(), "equipment_bombs/bombs/cherry_bomb_lvl_2 equipments/Bomb/CHERRY BOMB_TIER_2");
}

TEST_F(Wrappers, AnAdReportsItsResultOnce) {
    struct Case {
        const char* name;
        bool isVip, hasFilms, hasAds;
        AdOutcome outcome;
        const char *answer, *sent;
    };
    const Case cases[] = {
        {"vip", true, false, false, AdOutcome::Watched, "yes ", "RV_finish/Placement/ticket video"},
        {"watched", false, false, true, AdOutcome::Watched, "yes ", "RV_finish/Placement/ticket video"},
        {"closed early", false, false, true, AdOutcome::Skipped, "no ", ""},
        {"another game", false, true, true, AdOutcome::Watched, "yes ",
         "cross_promotion/rewarded/start cross_promotion/rewarded/finish RV_finish/Placement/ticket video"},
        {"another game, closed early", false, true, true, AdOutcome::Skipped, "no ", "cross_promotion/rewarded/start"},
        {"none", false, false, false, AdOutcome::Watched, "", ""},
    };
    auto& ads = LabCaveWrapper::Instance();
    ads.InitWrapper();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        PluginAndoidCrossPromo::Instance().Init("", "");
        Progress::game().VIP_Active = each.isVip;
        StandIns::Get().hasCrossPromotion = each.hasFilms;
        StandIns::Get().hasAds = each.hasAds;
        StandIns::Get().adOutcome = each.outcome;
        std::string answer;
        ads.ShowVideo("ticket video", [&](bool ok) { answer += ok ? "yes " : "no "; });
        play.Run(0.5f);
        EXPECT_EQ(answer, each.answer);
        EXPECT_EQ(Sent(), each.sent);
    }
    play.Press("Yes"); // closes the panel that says there is no ad
    EXPECT_EQ(Scenes::FindObject("UI_noVideo"), nullptr);
}

TEST_F(Wrappers, AdsAlternateWithPromotionsOfOtherGames) {
    auto& ads = LabCaveWrapper::Instance();
    ads.InitWrapper();
    PluginAndoidCrossPromo::Instance().Init("", "");
    StandIns::Get().hasCrossPromotion = true;
    StandIns::Get().crossPromotionRate = 2;
    std::string turns;
    int goneOn = 0;
    for (int i = 0; i < 5; ++i) {
        play.Run(1.5f); // the next ad loads
        ads.ShowInterstitial([&] { ++goneOn; });
        play.Run(0.5f);
        turns += Sent().find("cross_promotion") == std::string::npos ? "ad " : "game ";
    }
    EXPECT_EQ(turns, "game ad ad game ad ");
    EXPECT_EQ(goneOn, 5);

    StandIns::Get().hasCrossPromotion = StandIns::Get().hasAds = false;
    ads.ShowInterstitial([&] { ++goneOn; });
    EXPECT_EQ(goneOn, 6) << "nothing to show";
    Progress::game().VIP_Active = true;
    ads.ShowInterstitial([&] { ++goneOn; });
    EXPECT_EQ(goneOn, 6);
}

TEST_F(Wrappers, TheRecordOfANotificationIsRemovedWhenItFiresOrIsCanceled) {
    const DateTime noon(2026, 5, 1, 12, 0, 0, DateTime::Kind::Utc);
    DateTime::SetDeviceTime(noon);
    Game::Init("test");
    const auto schedule = [](int seconds) {
        auto record = std::make_shared<Progress::Game::Notifi>();
        record->id = ServiceHooks::Get().scheduleNotification(0, "Autovore 5", "Daily reward available!", seconds);
        Progress::game().LocalNotifications.push_back(record);
        return record->id;
    };
    const int daily = schedule(86400), canceled = schedule(60), fired = schedule(60);
    ASSERT_EQ(Notifications::Scheduled().size(), 3u);
    EXPECT_EQ(Notifications::Scheduled()[0].channel, "channel0");
    EXPECT_EQ(Notifications::Scheduled()[0].time, noon.AddDays(1));
    EXPECT_NE(Notifications::Scheduled()[0].text, "Daily reward available!") << "the translated text, not its key";

    ServiceHooks::Get().clearNotification(canceled);
    ServiceHooks::Get().clearNotification(12345);
    EXPECT_EQ(Progress::game().LocalNotifications.size(), 2u);
    DateTime::SetDeviceTime(noon.AddMinutes(2));
    play.Frames(2);
    ASSERT_EQ(Progress::game().LocalNotifications.size(), 1u) << fired;
    EXPECT_EQ(Progress::game().LocalNotifications[0]->id, daily);

    Progress::ResetProgress();
    Game::Init("test");
    EXPECT_TRUE(Notifications::Scheduled().empty()) << "notifications of the old game are canceled";
}

TEST_F(Wrappers, AdsFollowTheConsentOfARestoredGame) {
    Game::Init("test");
    for (const bool mayBe : {true, false}) {
        auto settings = std::make_shared<Progress::Settings>();
        settings->ShowGDPRads = true;
        settings->GDPRads = mayBe ? "1" : "0";
        Progress::settings(settings);
        Game::Init("test");
        EXPECT_EQ(Ads::MayBePersonal(), mayBe);
    }
}

TEST_F(Wrappers, ActionsOfThePlayerCountForAchievements) {
    GameServices::SignIn([](bool) {});
    ASSERT_TRUE(play.RunUntil(GameServices::IsSignedIn));
    int secrets = 0, stars = 0;
    for (const auto& pack : LevelsConfig::Instance().Packs)
        for (const auto& level : pack.Levels) {
            secrets += level.isExistSecretPlace;
            if (pack.Pack > 0 && level.type == LevelsConfig::LevelClass::Types::Level) stars += int(level.Stages.size());
        }
    EXPECT_EQ(GameServices::GetAchievement("ach_Curious").needed, secrets) << "as many as there are secrets";
    EXPECT_EQ(GameServices::GetAchievement("ach_Champion").needed, stars) << "as many as there are stars";

    const auto steps = [](const char* id) { return GameServices::GetAchievement(id).steps; };
    const int merciless = steps("ach_Merciless"), glutton = steps("ach_Glutton");
    GameCenter::OnCivilKilled(3);
    EXPECT_EQ(steps("ach_Merciless"), merciless + 3);
    EXPECT_EQ(steps("ach_Glutton"), glutton + 3);
    GameCenter::CheckAchievement(GameCenter::Ach::Ninja, 0);
    EXPECT_FALSE(GameServices::GetAchievement("ach_Ninja").isDone);
    GameCenter::OnKillBoss_5();
    EXPECT_TRUE(GameServices::GetAchievement("ach_Ninja").isDone);

    Progress::cars().GetCurrentCar()->Upgrade();
    Progress::equipments().Add(EquipmentType::Drone, 1);
    EXPECT_EQ(steps("ach_Mechanic"), 1);
    EXPECT_EQ(steps("ach_Engineer"), 1);

    using Center = GameCenter; // an achievement that the platform doesn't know causes an error
    for (const auto tell : {Center::OnKillBoss_1, Center::OnKillBoss_2, Center::OnKillBoss_3, Center::OnKillBoss_4, Center::SpaceMan}) tell();
    for (const auto tell :
         {Center::OnEnemyKilled, Center::OnEnemyKilled_ByMegaBite, Center::OnEnemyKilled_ByBombs, Center::OnEnemyKilled_ByGuns, Center::OnDestruct,
          Center::OnOpenGiftBox, Center::OnResourcesCollect, Center::OnAddStars, Center::OnCompleteWeeklyMission, Center::OnSecretPlace_Open})
        tell(1);
    for (const auto& achievement : Center::achievements())
        EXPECT_TRUE(StringTable::Texts().contains(achievement.Id() + "_INFO")) << achievement.Id() << " isn't explained";
}

TEST_F(Wrappers, AVisitedPageIsPaidOnceAndARatingIsRequestedOnce) {
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.Add<Canvas>();
    auto& pages = *Templates::Make("Panels/UI_followUs", &canvas.GetTransform())->Get<UI_FollowUs>();
    auto& rating = *Templates::Make("Panels/UI_rateUs", &canvas.GetTransform())->Get<RateUsPanel>();
    Device::TakeOpenedPages();

    const int before = Progress::game().Currency, reward = GameConstants::Instance().reward_ForSubscribeYouTube;
    ASSERT_GT(reward, 0);
    pages.Show();
    EXPECT_EQ(Game::CurrentState(), Game::GameState::FollowUs);
    play.Run(0.5f);
    play.Press("Paid", 2);
    play.Press("Open"); // has replaced "Paid"
    EXPECT_EQ(Device::TakeOpenedPages().size(), 2u);
    EXPECT_EQ(Progress::game().Currency, before + reward);
    pages.Hide();
    play.Run(0.5f);

    rating.Show();
    play.Run(0.5f);
    play.Press("Yes");
    EXPECT_TRUE(Progress::game().isClickedRateUs);
    EXPECT_FALSE(rating.IsShowed());
    EXPECT_EQ(Device::TakeOpenedPages().size(), 1u);
}

TEST_F(Wrappers, NeighboringBillboardsShowDifferentPictures) {
    for (const float x : {-5.0f, 5.0f}) play.MakeObject("stat_billboard_02", {x, 0, 0}, 90);
    ControllerADSBanners::Instance().SomeSetBidstakOrGadsme();
    play.Frames();
    const auto boards = Scenes::FindAll<ObjectsBanners>();
    ASSERT_EQ(boards.size(), 2u);
    for (const ObjectsBanners* board : boards) {
        EXPECT_NEAR(std::abs(board->GetTransform().Position().x), 5, 0.001f);
        EXPECT_NE(board->Object().Find("Bite")->ActiveSelf(), board->Object().Find("Donut")->ActiveSelf()) << "one picture at a time";
    }
    EXPECT_NE(boards[0]->Object().Find("Bite")->ActiveSelf(), boards[1]->Object().Find("Bite")->ActiveSelf()) << "neighbors show different pictures";
}
