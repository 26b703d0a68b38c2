#include "engine/device/stand_ins.h"
#include "engine/device/tracking.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/box_transactions.h"
#include "game/data/car_info_model.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/reconcile.h"
#include "game/data/progress/weekly.h"
#include "game/garage/merge_system.h"
#include "game/map/recurring/daily_calendar.h"
#include "game/map/recurring/weekly_missions_manager.h"
#include "tests/game/story.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
using Manager = WeeklyMissions_Manager;
using Count = Manager::Type;

struct Recurring : testing::Test {
    Play play;

    Recurring() {
        GameClock::Value() = DateTime(2026, 5, 4, 23, 59); // a Monday
        Progress::Game::ModifyProgressByConfigs();
        ServiceHooks::Get().onCheckWeek();
        Tracking::TakeSent();
    }

    static Progress::WeeklyMission& Week() { return Progress::weeklyMission(); }
    static std::vector<int> Ids() {
        std::vector<int> ids;
        for (const auto& mission : Week().Missions) ids.push_back(mission->ID);
        return ids;
    }
    /// Replaces the first mission with one of the given type.
    static Progress::WeeklyMission::Mission& Want(Count type, int target) {
        Week().AddMission(type, Manager::Complexity::Easy, target, Ids().at(0), 8, 0);
        return *Week().Missions[0];
    }
};
}

TEST_F(Recurring, WeeklyMissionsCountThePlayersActions) {
    ASSERT_EQ(Week().Missions.size(), 3u);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(int(Week().Missions[size_t(i)]->Complexity), i + 1);
    EXPECT_EQ(Week().WeekCurrent, 2);

    struct Case {
        Count type;
        int target;
        std::vector<float> reports;
        bool isDone;
    };
    const Case cases[] = {{Count::KillEnemies, 2, {1, 1}, true},          {Count::KillEnemies, 3, {1, 1}, false},
                          {Count::FlyOnCar, 10, {9.98f}, false},          {Count::FlyOnCar, 10, {9.98f, 0.02f}, true},
                          {Count::StarsCollect, 2, {1, -1, 1}, true},     {Count::FinishLevelOnTime, 120, {120}, false},
                          {Count::FinishLevelOnTime, 120, {119.5f}, true}};
    for (const Case& each : cases) {
        const auto& mission = Want(each.type, each.target);
        for (const float value : each.reports) ServiceHooks::Get().onWeeklyAction(each.type, value);
        EXPECT_EQ(mission.Compleate, each.isDone) << EnumName(each.type) << " " << each.target;
    }
    Manager::Instance().ReInit(); // a second call must not make everything count twice
    SetResources(100);
    const std::pair<Count, std::function<void()>> acts[] = {{Count::Upgrades, [] { Progress::cars().GetCarInfo(0)->Upgrade(); }},
                                                            {Count::BoxesOpen, [] { BoxTransactions::OpenBox(BoxTransactions::BoxType::Basic); }},
                                                            {Count::MergeItems, [] {
                                                                 MergeSystem merging;
                                                                 for (int i = 0; i < 3; ++i)
                                                                     merging.TryAddElemToMerge(Progress::equipments().Add(EquipmentType::Turret, 1));
                                                                 EXPECT_TRUE(merging.TryMerge());
                                                             }}};
    for (const auto& [type, act] : acts) {
        const auto& mission = Want(type, 2);
        act();
        EXPECT_EQ(mission.Current, 1) << EnumName(type);
    }
}

TEST_F(Recurring, ATakenMissionIsReplacedAfterAWait) {
    auto& mission = Want(Count::KillEnemies, 1);
    WeekRewards::TakeMission(0);
    EXPECT_EQ(Week().PointsCurrent, 0) << "not done yet";
    ServiceHooks::Get().onWeeklyAction(Count::KillEnemies, 1);
    WeekRewards::TakeMission(0);
    WeekRewards::TakeMission(0);
    EXPECT_EQ(Week().PointsCurrent, WeeklyMissionsConfig::Instance().GetMissionByID(mission.ID).RewardPoints);
    ServiceHooks::Get().onWeeklyAction(Count::KillEnemies, 1);
    EXPECT_EQ(mission.Current, 1);

    AdvanceHours(7.9);
    Manager::Instance().CheckTime();
    EXPECT_TRUE(mission.Reload);
    AdvanceHours(0.2);
    Manager::Instance().CheckTime();
    EXPECT_FALSE(mission.Reload);
    for (int i = 0; i < 20; ++i) {
        const auto before = Ids();
        Manager::Instance().ReplaceMissions(Manager::Complexity::Easy, 0, false);
        EXPECT_EQ(std::ranges::count(before, Ids()[0]), 0) << "the new mission differs from all current ones";
        EXPECT_EQ(Week().Missions[0]->Complexity, Manager::Complexity::Easy);
    }
}

TEST_F(Recurring, NoMissionAsksForMoreUpgradesThanAreLeft) {
    const auto car = Progress::cars().GetCurrentCar();
    const int best = CarInfoModel(car->ID).MaxIndexLevelUpgrade();
    car->ActiveLevel_Upgrade = best - 2;
    Want(Count::Upgrades, 3);
    Week().Missions[0]->Current = 1;
    Manager::Instance().CheckTime();
    EXPECT_EQ(Week().Missions[0]->Type, Count::Upgrades) << "two upgrades are left";

    car->ActiveLevel_Upgrade = best - 1;
    Manager::Instance().CheckTime();
    EXPECT_NE(Week().Missions[0]->Type, Count::Upgrades);
    for (int i = 0; i < 50; ++i) {
        Manager::Instance().ReplaceMissions(Manager::Complexity::Hard, 2, false);
        EXPECT_NE(Week().Missions[2]->Type, Count::Upgrades);
    }
}

TEST_F(Recurring, TheLastWeeklyRewardIncludesAllThatWereLeft) {
    const auto& config = WeeklyMissionsConfig::Instance();
    EXPECT_FALSE(WeekRewards::IsExistReward());
    Week().PointsCurrent = config.RewardsLine[0].PointsToReward;
    EXPECT_TRUE(WeekRewards::IsExistReward());
    EXPECT_EQ(WeekRewards::Take(0).size(), 1u);
    EXPECT_TRUE(WeekRewards::Take(0).empty());
    EXPECT_TRUE(WeekRewards::Take(1).empty());
    EXPECT_TRUE(WeekRewards::Take(4).empty());

    AdvanceHours(72);
    Want(Count::KillEnemies, 5).Current = 3;
    Week().PointsCurrent = config.WeeklyMission_Points;
    const auto taken = WeekRewards::Take(4);
    ASSERT_EQ(taken.size(), 4u) << "three regular rewards and the last one";
    EXPECT_EQ(taken.back(), Rewards::From(config.LastRewardsLine[0]));
    EXPECT_EQ(Week().WeekEndReward_Index, 1);
    EXPECT_EQ(Week().PointsCurrent, 0);
    EXPECT_EQ(Week().Missions[0]->Current, 3) << "a week that ends early keeps its missions";
    EXPECT_FALSE(Week().GetRewardByIndex(0)->IsGated);

    const auto before = Week().Missions;
    AdvanceHours(7 * 24 - 0.1);
    Manager::Instance().CheckTime();
    EXPECT_EQ(Week().Missions, before);
    AdvanceHours(0.1);
    Manager::Instance().CheckTime();
    EXPECT_NE(Week().Missions, before);
    EXPECT_EQ(Week().Missions.size(), 3u);
}

TEST_F(Recurring, RewardsThatWereLeftAreGivenWhenTheWeekIsOver) {
    const auto& config = WeeklyMissionsConfig::Instance();
    const int prize = config.LastRewardsLine[0].RewardID;
    const auto boxes = [] { return Progress::GetNotUnlockingBoxes().size(); };
    Week().PointsCurrent = config.RewardsLine[2].PointsToReward;
    WeekRewards::Take(0);
    const size_t before = boxes();
    AdvanceHours(7 * 24);
    for (int i = 0; i < 2; ++i) { // the game checks more than once when it starts
        ServiceHooks::Get().onCheckWeek();
        EXPECT_EQ(boxes(), before + 2) << "the second and the third";
        EXPECT_EQ(Week().PointsCurrent, 0);
    }
    EXPECT_FALSE(Progress::cars().IsBuyedCarFromId(prize));

    Week().PointsCurrent = config.WeeklyMission_Points - 1;
    Week().Missions[0]->Compleate = true; // its points make up for the missing one
    AdvanceHours(7 * 24);
    ServiceHooks::Get().onCheckWeek();
    EXPECT_EQ(boxes(), before + 2 + config.RewardsLine.size());
    EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(prize));
    EXPECT_EQ(Week().WeekCurrent, 2) << "only one new week has started";
    EXPECT_FALSE(WeekRewards::IsExistReward());
}

TEST_F(Recurring, TheNextDailyBonusOpensAtMidnight) {
    auto& game = Progress::game();
    EXPECT_EQ(game.DaysCollected_DailyBonus, -1);
    DailyCalendar::CheckDailyBonus();
    ASSERT_TRUE(DailyCalendar::IsCurrentDayCanGet());
    EXPECT_EQ(DailyCalendar::NextDay(), 1);
    EXPECT_EQ(game.IndexDailyBonusCycle, 0);
    AdvanceHours(-1);
    EXPECT_TRUE(DailyCalendar::IsCurrentDayCanGet()) << "a clock that was set back has no effect";
    AdvanceHours(1);

    const int rubies = game.Currency;
    const auto first = DailyCalendar::TakeDailyBonus_Successfully();
    ASSERT_TRUE(first);
    EXPECT_EQ(first->BonusType, DailyCalendar::Reward::Type::Ruby);
    EXPECT_EQ(game.Currency, rubies + first->Count);
    EXPECT_FALSE(DailyCalendar::TakeDailyBonus_Successfully()) << "once a day";
    EXPECT_EQ(game.LocalNotifications.back()->Text, "Daily reward available!");

    AdvanceHours(1 / 60.0); // midnight
    EXPECT_TRUE(DailyCalendar::IsCurrentDayCanGet());
    EXPECT_FALSE(DailyCalendar::IsMissedReward());
    AdvanceHours(48);
    EXPECT_TRUE(DailyCalendar::IsMissedReward());
    DailyCalendar::CheckDailyBonus();
    EXPECT_EQ(DailyCalendar::NextDay(), 2) << "a missed day costs nothing";
}

/// As with a damaged saved game.
TEST_F(Recurring, BonusAndMissionsRecoverFromLostValues) {
    auto& game = Progress::game();
    DailyCalendar::CheckDailyBonus();
    ASSERT_TRUE(DailyCalendar::TakeDailyBonus_Successfully());
    game.DaysCollected_DailyBonus = Progress::Game().DaysCollected_DailyBonus;
    DailyCalendar::CheckDailyBonus();
    EXPECT_TRUE(DailyCalendar::TakeDailyBonus_Successfully());

    auto& missions = Week().Missions;
    for (const int complexity : {99, 1}) { // an unknown value, then one that exists twice
        missions[1]->Complexity = Manager::Complexity(complexity);
        Manager::Instance().CheckTime();
        ASSERT_EQ(missions.size(), 3u);
        EXPECT_EQ(missions.back()->Complexity, complexity == 99 ? Manager::Complexity::Medium : Manager::Complexity::Hard);
    }
}

TEST_F(Recurring, TheNextCycleOfTheDailyBonusGivesMore) {
    auto& game = Progress::game();
    DailyCalendar::CheckDailyBonus();
    const int days = int(DailyBonusConfig::Instance().DailyBonusesList.size());
    int first = 0, car = -1;
    for (int day = 1; day <= days; ++day) {
        const auto reward = DailyCalendar::TakeDailyBonus_Successfully();
        ASSERT_TRUE(reward) << day;
        if (day == 1) first = reward->Count;
        if (reward->BonusType == DailyCalendar::Reward::Type::Car) car = reward->Id;
        AdvanceHours(24);
    }
    ASSERT_GE(car, 0);
    EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(car));
    Progress::Game::ModifyProgressByConfigs();
    EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(car)) << "the next start doesn't take the car away";

    DailyCalendar::CheckDailyBonus();
    EXPECT_EQ(game.IndexDailyBonusCycle, 1);
    const auto again = DailyCalendar::TakeDailyBonus_Successfully();
    ASSERT_TRUE(again);
    EXPECT_GT(again->Count, first);
}
