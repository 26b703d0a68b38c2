#include "engine/device/stand_ins.h"
#include "engine/sound/sound.h"
#include "engine/store/preferences.h"
#include "engine/store/xml.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/missions.h"
#include "game/contracts/purchases.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/weekly.h"
#include "game/map/recurring/cinema_reward_track.h"
#include "game/map/recurring/daily_calendar.h"
#include "game/map/recurring/gift_tile.h"
#include "game/map/recurring/weekly_missions_manager.h"
#include "game/services/tarvolo_server_panes.h"
#include "game/shell/screens.h"
#include "tests/game/map/world_map.h"

namespace {
/// The screens of the map that give rewards, with a clock that the test sets.
class MapGifts : public WorldMap {
protected:
    MapGifts() {
        Begin(8);
        GameClock::Value() = DateTime(2026, 5, 4, 23, 59);
        Screen().Open("map_v3");
        Screen().Run(1);
    }
    static size_t Boxes() { return Progress::GetNotUnlockingBoxes().size(); }
    /// Takes all rewards that are presented, and expects to return to the given screen.
    void TakeAll(State screen) {
        for (int i = 0; i < 400 && Game::CurrentState() != screen; ++i) {
            if (Game::CurrentState() == State::Unboxing) Pointers::Press("BtnTake");
            Screen().Frames(3);
        }
        EXPECT_EQ(Game::CurrentState(), screen);
    }

private:
    TestClock _clock;
};
}

TEST_F(MapGifts, EachDayOfTheDailyBonusPaysOnceAndTheNextOpensAtMidnight) {
    Screen().Press("BtnDailyBonus", 0.5f);
    const int rubies = Progress::game().Currency, collected = Progress::game().RubiesCollected;
    EXPECT_FALSE(Pointers::Press("Day2"));
    Screen().Press("Day1");
    Pointers::Press("Day1");
    EXPECT_EQ(Progress::game().Currency, rubies + 20);
    EXPECT_EQ(Progress::game().RubiesCollected, collected) << "the leaderboard counts only what was won";
    TakeAll(State::DailyBonus);
    Screen().Run(0.5f);
    EXPECT_FALSE(Pointers::Press("Day2")) << "the next day hasn't started";
    AdvanceHours(1 / 30.0);
    Screen().Run(1.2f);
    Screen().Press("Day2");
    TakeAll(State::DailyBonus);
    for (int day = 3; day <= 4; ++day) { // day 4 gives a box, which isn't presented
        AdvanceHours(24);
        Screen().Run(1.2f);
        const size_t boxes = Boxes();
        Screen().Press("Day" + std::to_string(day));
        EXPECT_EQ(Boxes(), boxes + (day == 4));
        EXPECT_EQ(Scenes::FindObject("Message") != nullptr, day == 4) << "says where the box is";
        TakeAll(State::DailyBonus);
    }
    Progress::game().DaysCollected_DailyBonus = 7;
    AdvanceHours(24);
    Screen().Run(1.2f);
    Screen().Press("Day1"); // of the next cycle
    TakeAll(State::DailyBonus);
}

TEST_F(MapGifts, TheLastWeeklyRewardIncludesAllThatWereLeft) {
    auto& week = Progress::weeklyMission();
    week.PointsCurrent = WeeklyMissionsConfig::Instance().WeeklyMission_Points;
    const size_t boxes = Boxes();
    Screen().Press("BtnWeeklyMissions", 0.5f);
    Screen().Press("Reward5");
    EXPECT_EQ(Boxes(), boxes + 4);
    EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(4));
    EXPECT_EQ(week.PointsCurrent, 0);
    EXPECT_EQ(Game::CurrentState(), State::Unboxing);
}

TEST_F(MapGifts, TakingThePointsOfAMissionHasASound) {
    auto& week = Progress::weeklyMission();
    week.StartNewWeek();
    week.Missions.front()->Compleate = true;
    Screen().Press("BtnWeeklyMissions", 0.5f);
    Sound::TakePlayed();
    Screen().Press("TakeReward_Btn");
    EXPECT_GT(week.PointsCurrent, 0);
    EXPECT_EQ(std::ranges::count(Sound::TakePlayed(), "event:/UI/mission_done"), 1);
}

TEST_F(MapGifts, ANewWeekStartsWhileItsWindowIsOpen) {
    auto& week = Progress::weeklyMission();
    week.StartNewWeek();
    week.PointsCurrent = WeeklyMissionsConfig::Instance().RewardsLine[0].PointsToReward;
    Screen().Press("BtnWeeklyMissions", 0.5f);
    const auto mission = week.Missions.front();
    AdvanceHours(7 * 24);
    Screen().Run(1.2f);
    EXPECT_EQ(week.PointsCurrent, 0);
    EXPECT_NE(week.Missions.front(), mission);
    EXPECT_FALSE(Pointers::Press("Reward1")) << "this reward belonged to last week";
}

TEST_F(MapGifts, EachAdWatchedToItsEndPaysOnce) {
    auto& line = Progress::cinema();
    Screen().Press("BtnCinema");
    ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Cinema; }, 3));
    Screen().Run(0.5f);
    StandIns::Get().adOutcome = AdOutcome::Skipped;
    Screen().Press("TakeReward_Btn", 1.2f);
    EXPECT_EQ(line.CollectedPanelsCount, 0);
    StandIns::Get().adOutcome = AdOutcome::Watched;
    const int panels = int(CinemaConfig::Instance().Panels.size());
    for (int i = 0; i < panels; ++i) {
        SCOPED_TRACE(i);
        ASSERT_TRUE(Screen().RunUntil([] { return Pointers::Press("TakeReward_Btn"); }, 5));
        Pointers::Press("TakeReward_Btn");
        ASSERT_TRUE(Screen().RunUntil([&] { return line.CollectedPanelsCount == i + 1; }, 5));
        TakeAll(State::Cinema);
        Screen().Run(0.5f);
        if (i == 0) EXPECT_GT(std::ranges::count(Sound::TakePlayed(), "event:/UI/count_tick"), 1) << "the counters show the new amounts";
        EXPECT_FALSE(Pointers::Press("TakeReward_Btn")) << "the next ad isn't available yet";
        for (const char* shelf : {"BtnFilms", "BtnRewards"}) { // the wait continues while another tab is open
            Screen().Press(shelf, 0.5f);
        }
        AdvanceHours(0.51);
        Screen().Run(1.2f);
        EXPECT_EQ(line.CollectedPanelsCount, i + 1);
    }
    EXPECT_TRUE(line.IsLastRewardCollected());
    using Place = Map_PlaceMarker::Place;
    EXPECT_FALSE(Map_PlaceMarker::IsAnythingWaiting(Place::Cinema));
    AdvanceHours(6);
    EXPECT_TRUE(Map_PlaceMarker::IsAnythingWaiting(Place::Cinema)) << "shown even before the cinema is opened again";
    Screen().Run(3);
    EXPECT_EQ(line.CollectedPanelsCount, 0);
    EXPECT_EQ(Game::CurrentState(), State::Cinema) << "the new rewards are shown";

    line.RewardsIndex.assign(3, 99); // as saved with other tables
    EXPECT_TRUE(line.IsLineNeedReload());
}

TEST_F(MapGifts, TheFreeMissionSwapEndsWithTheVipStatus) {
    auto& game = Progress::game();
    game.VIP_Active = true;
    game.VIP_BuyTime =
        GameClock::Now().AddHours(-Progress::premShop().GetSpecOfferCached(Contracts::Purchaser_v2::Type::VIP)->hourToHide).AddSeconds(3);
    TopBar()->CheckVIP();
    Screen().Press("BtnWeeklyMissions", 1);
    EXPECT_TRUE(Scenes::FindObject("SkipVIP_Btn"));
    Screen().Run(5);
    EXPECT_FALSE(game.VIP_Active);
    EXPECT_FALSE(Scenes::FindObject("SkipVIP_Btn"));
    EXPECT_TRUE(Scenes::FindObject("Skip_Btn"));
}

/// Otherwise a crash before the next save would undo it.
TEST_F(MapGifts, WhatCostTimeOrAnAdIsSavedAtOnce) {
    const auto isSaved = [&](const char* entry, const auto& section) {
        Screen().Frames(1);
        return Preferences::GetText(entry) == Xml::Write(section);
    };
    auto& boxes = Progress::identifiedGiftBoxesManager();
    boxes.Add(Contracts::GiftBoxesConfig::GiftBox_Type::Golden);
    Progress::Save();
    ASSERT_TRUE(Progress::slotsBoxUnlockingManager().FindFree()->InsertBox(boxes.maxId));
    EXPECT_TRUE(isSaved("Progress+SlotsBoxUnlockingManager+_slotsBoxUnlockingManager", Progress::slotsBoxUnlockingManager()));

    auto& week = Progress::weeklyMission();
    const int skipped = week.Missions[0]->ID;
    Screen().Press("BtnWeeklyMissions", 1);
    Progress::Save();
    Screen().Press("Skip_Btn");
    ASSERT_TRUE(Screen().RunUntil([&] { return week.Missions[0]->ID != skipped; }, 6));
    EXPECT_TRUE(isSaved("Progress+WeeklyMission+p_weeklyMission", week));

    Progress::game().RocketParts[0]->IsFound = true;
    Screen().Open("launchPad_v1");
    Screen().Run(1);
    Progress::Save();
    Screen().Press("InstallBut");
    ASSERT_TRUE(Progress::game().RocketParts[0]->IsInstalled);
    EXPECT_TRUE(isSaved("Progress+Game+p_game", Progress::game()));
}

TEST_F(MapGifts, ArentCoveredByOpenWindows) {
    const Reward rubies{.type = Reward::Type::Ruby, .count = 5};
    const auto present = [&](const char* window, const char* text, State state) {
        const auto& label = *Screen().Find(window).Find(text)->Get<Text>();
        const auto isSeen = [&] { return label.Object().IsActive() && label.ShownOpacity() > 0.5f; };
        EXPECT_TRUE(isSeen()) << window;
        PresentRewards({&rubies, 1}, Reward::BoxType::Resources, {});
        Screen().Run(1);
        EXPECT_FALSE(isSeen()) << window;
        TakeAll(state);
        Screen().Run(1);
        EXPECT_TRUE(isSeen()) << window;
    };
    Screen().Press("BtnSave", 1);
    PresentRewards({&rubies, 1}, Reward::BoxType::Resources, {});
    EXPECT_FALSE(Scenes::FindFirst<SaveCloudFromTarvoloServer>()->IsShowed());
    TakeAll(State::Map);

    PanelOf(State::Credits)->Show();
    Screen().Run(1);
    present("Credits", "List", State::Credits);
    Screen().Open("launchPad_v1");
    Screen().Run(1);
    Screen().Press("BtnLaunch", 1);
    present("Control", "Parts", State::LaunchPad);

    Screen().Open("garage_v6");
    Screen().Run(1);
    PanelOf(State::Exit)->Show();
    PresentRewards({&rubies, 1}, Reward::BoxType::Resources, {});
    EXPECT_FALSE(PanelOf(State::Exit)->IsShowed());
}

TEST_F(MapGifts, MutedMusicStaysMuted) {
    Screen().Press("BtnSetting", 0.5f);
    Screen().Press("MusicOn");
    ASSERT_FALSE(Progress::settings().IsMusic);
    Screen().Press("BtnBack", 0.5f);
    Screen().Press("BtnSetting", 0.5f);
    EXPECT_EQ(Sound::BusVolume("bus:/Music"), 0);

    Game::Init("test"); // restarts the game
    EXPECT_EQ(Sound::BusVolume("bus:/Music"), 0);
    EXPECT_GT(Sound::BusVolume("bus:/SFX"), 0);
}
