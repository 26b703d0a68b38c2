#include "engine/app/app.h"
#include "engine/device/ads.h"
#include "engine/device/notifications.h"
#include "engine/render/renderer.h"
#include "engine/scene/time.h"
#include "engine/store/preferences.h"
#include "engine/ui/pointers.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/service_hooks.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/weekly.h"
#include "game/data/rewards.h"
#include "game/hud/hud_facade.h"
#include "game/level/level_controller.h"
#include "game/map/map_controller.h"
#include "game/shell/game_funcs.h"
#include "game/shell/screens.h"
#include "tests/game/started_game.h"
#include "tests/game/test_clock.h"
#include "tests/game/test_screen.h"

#include <gtest/gtest.h>

namespace {
using State = Game::GameState;

TEST(Shell, OpenScreensFormAStack) {
    Play play;
    using States = std::vector<State>;
    States states;
    Game::onChangedState().Add(Game::Instance(), [&](State state) { states.push_back(state); });
    TestScreen map(State::Map), settings(State::Settings);
    Screens::Open(map);
    Screens::Open(map);
    EXPECT_EQ(Game::States(), States{State::Map});
    Screens::Open(settings);
    Screens::Open(map);
    Screens::Close(map); // closes the map at the bottom, not the one on top
    EXPECT_EQ(Game::States(), (States{State::Settings, State::Map}));
    Screens::Close(map);
    Screens::Close(map); // has no effect, as it's closed already
    Screens::Close(settings);
    EXPECT_EQ(states, (States{State::Map, State::Map, State::Settings, State::Map, State::Map, State::Settings, State::Settings, State::None}));
    Game::OnStateChange(State::Level);
    EXPECT_EQ(Game::States(), States{State::Level});
    Game::OnStateChange(State::Map);
    EXPECT_TRUE(Game::States().empty());
}

TEST(Shell, TheClockFollowsTheTimeScale) {
    Play play;
    Game::Instance();
    play.Frames();
    const DateTime begin = Game::timeNow();
    GameFuncs::ChangeTimeScale(0.5f);
    play.Run(10);
    EXPECT_NEAR((Game::timeNow() - begin).TotalSeconds(), 5, 0.1);
    GameFuncs::ChangeTimeScale(0);
    const DateTime halted = Game::timeNow();
    play.Run(3);
    EXPECT_EQ(Game::timeNow(), halted);
    play.Run(5);
    const TestClock server([&](auto known, auto) { known(halted.AddHours(1)); });
    GameFuncs::ChangeTimeScale(1);
    play.Run(1);
    EXPECT_NEAR((Game::timeNow() - halted).TotalSeconds(), 3601, 0.1) << "the clock is right again after a pause of any length";
    Game::SetTimeNow(halted);
    Notifications::AddChannel("channel10", "Boxes", "Generic", 4);
    Notifications::Schedule({.channel = "channel10", .text = "Your box is ready", .time = DateTime::UtcNow()});
    play.Run(1);
    EXPECT_NEAR((Game::timeNow() - halted).TotalSeconds(), 3601, 0.1) << "a notification sets it right, too";
}

/// Waiting times in the saved game follow the server's time from the start on, however wrong the device's clock is.
TEST(Shell, AWrongDeviceClockEndsNothing) {
    Play play;
    const DateTime truth(2026, 5, 4, 12);
    const TestClock server([&](auto known, auto) { GameFuncs::Instance().DoActionAfterTime(0.3f, [=] { known(truth); }); });
    GameClock::Value() = truth;
    Progress::Game::ModifyProgressByConfigs();
    Progress::weeklyMission().StartNewWeek();
    Progress::weeklyMission().PointsCurrent = 30;
    Progress::identifiedGiftBoxesManager().Add(Reward::BoxType::Golden);
    const auto slot = Progress::slotsBoxUnlockingManager().FindFree();
    ASSERT_TRUE(slot->InsertBox(1));
    slot->endTimeToUnlocked = truth.AddHours(1);
    for (const int years : {1, -1}) {
        Game::OnStateChange(State::None);
        GameClock::Value() = truth.AddDays(365 * years);
        play.Open("Splash");
        ASSERT_TRUE(play.RunUntil([] { return Game::CurrentState() == State::ConcentForm; }, 20));
        EXPECT_NEAR((Game::timeNow() - truth).TotalSeconds(), 0, 20);
        EXPECT_EQ(Progress::weeklyMission().PointsCurrent, 30);
        EXPECT_FALSE(slot->isUnlockedBox);
        EXPECT_EQ(slot->endTimeToUnlocked, truth.AddHours(1));
    }

    // The game may have been paused while its window was out of focus for an hour.
    ServiceHooks::Get().loadTime = [&](auto known, auto) { known(truth.AddHours(1)); };
    App::SetFocused(false);
    App::SetFocused(true);
    play.Run(0.1f);
    EXPECT_TRUE(slot->isUnlockedBox);

    ServiceHooks::Get().loadTime = [](auto, auto failed) { failed(); }; // the connection is gone
    App::SetFocused(false);
    App::SetFocused(true);
    EXPECT_NEAR((Game::timeNow() - truth).TotalSeconds(), 3600, 10);
}

/// Escape leads back from every screen, except where that would do harm.
TEST(Shell, EscapeLeadsBackFromEveryScreen) {
    StartedGame play;
    MarkStoryAsSeen();
    play.Open("map_v3");
    play.Run(1);
    const auto goBack = [&] {
        play.Key("Escape");
        play.Run(0.5f);
        return Game::CurrentState();
    };
    play.Key("Escape"); // the map is the home screen: there, Escape leads to the garage
    ASSERT_TRUE(play.ComesTo("garage_v6"));
    play.Run(1);
    play.Press("BtnLevels");
    ASSERT_TRUE(play.ComesTo("map_v3"));
    play.Run(1);
    const auto& buttons = Map_Controller::Instance()->UI->BottomFunctionalUI();
    PanelOf(State::Settings)->Show();
    EXPECT_FALSE(buttons.IsShowed()) << "one panel at a time";
    PanelOf(State::Credits)->Show();
    EXPECT_FALSE(PanelOf(State::Settings)->IsShowed());
    EXPECT_EQ(goBack(), State::Settings);
    EXPECT_EQ(goBack(), State::Map);
    EXPECT_TRUE(buttons.IsShowed());
    Map_Controller::Instance()->OnLevelPress(1, 1);
    play.Run(0.5f);
    ASSERT_EQ(Game::CurrentState(), State::Briffing);
    IsActiveTutorial() = true;
    EXPECT_EQ(goBack(), State::Briffing);
    IsActiveTutorial() = false;
    EXPECT_EQ(goBack(), State::Map);

    Game::LoadLevel(1, 1, Game::Scenes::Level);
    EXPECT_EQ(goBack(), State::Level) << "no effect while the level is loading";
    ASSERT_TRUE(play.RunUntil(Fight::IsGamePlay, 20));
    EXPECT_EQ(goBack(), State::Pause);
    EXPECT_EQ(Time::Scale(), 0);
    play.Press("ToSettings");
    EXPECT_EQ(goBack(), State::Pause) << "back from the settings page";
    EXPECT_EQ(goBack(), State::Level);
    EXPECT_EQ(Time::Scale(), 1);
}

/// Leaves the level with `LoadScene`, and with `LoadSceneAtOnce` as after an arena match.
TEST(Shell, OnlyLevelsAreDrawnAtALowerResolution) {
    StartedGame play;
    MarkStoryAsSeen();
    Progress::settings().LevelQuality = 0;
    for (const bool isDirect : {false, true}) {
        Game::LoadLevel(1, 1, Game::Scenes::Level);
        ASSERT_TRUE(play.ComesTo("1_1"));
        EXPECT_FLOAT_EQ(Renderer::Scale(), 0.55f);
        if (isDirect) Game::LoadSceneAtOnce(Game::Scenes::Library);
        else Game::LoadScene(Game::Scenes::Library);
        ASSERT_TRUE(play.ComesTo("library"));
        EXPECT_FLOAT_EQ(Renderer::Scale(), 0.9f) << isDirect;
    }
    Game::LoadScene(Game::Scenes::Map);
    ASSERT_TRUE(play.ComesTo("map_v3"));
    PanelOf(State::Settings)->Show();
    play.Run(1);
    play.Press("Middle");
    EXPECT_EQ(Progress::settings().LevelQuality, 1);
    EXPECT_FLOAT_EQ(Renderer::Scale(), 0.9f) << "the chosen quality applies only to levels";
}

TEST(Shell, DelayedActionsEndWithTheScene) {
    Play play;
    int done = 0;
    GameFuncs::Instance().DoActionAfterFrame(0, [&] { ++done; });
    EXPECT_EQ(done, 1);
    GameFuncs::Instance().DoActionAfterFrame(2, [&] { ++done; });
    play.Frames(2);
    EXPECT_EQ(done, 2);
    GameFuncs::Instance().DoActionAfterTime(1, [&] { ++done; });
    Game::LoadSceneAtOnce(Game::Scenes::ExitScene);
    play.Run(0.4f);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(GameFuncs::TimeToFixedFrames(2.9f), 100);
}

/// Follows a new player from the splash screen through the tutorial to the map, into a level, and back with its rewards.
TEST(Shell, ANewPlayerCompletesTheTutorialWinsALevelAndReturnsToTheMap) {
    Play play("PreSplash");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::Active().Name() == "Splash"; }, 10));
    ASSERT_TRUE(play.RunUntil([] { return Game::CurrentState() == State::ConcentForm; }, 20));
    EXPECT_FALSE(Progress::user().name.value_or("").empty());
    EXPECT_FALSE(Progress::levels().GetLevel(1, 1)->Locked);
    play.Press("Yes");
    EXPECT_EQ(Progress::settings().GDPRads, "1");
    EXPECT_EQ(Preferences::GetInt("showGDPRads"), 1);
    EXPECT_TRUE(Ads::MayBePersonal()) << "the consent reaches the ad service";
    const auto win = [&] {
        ASSERT_TRUE(play.RunUntil(Fight::IsGamePlay, 40)); // a cut scene comes first
        auto& level = *Level_Controller::Instance();
        level.Missions->AddMissionCounter(level.Missions->MainMission().MissionType, 100);
    };
    const auto isLessonShown = [] {
        const auto* pad = Scenes::FindObject("LearnLeft", Scenes::Which::All);
        return pad && Pointers::Reachable(*pad);
    };
    ASSERT_TRUE(play.RunUntil(isLessonShown, 20));
    EXPECT_FALSE(Scenes::Find("Preloader")) << "nothing can be pressed behind the loading screen";
    for (const char* pad : {"LearnLeft", "LearnBomb", "LearnTurbo"}) play.Press(pad);
    win();
    play.Run(5);
    EXPECT_FALSE(Progress::tutorial().IsCompleteLevel1()) << "a tutorial leads the player on";
    for (const auto& lesson : Progress::tutorial().patterns) lesson->isComplete = true; // skips the remaining lessons
    play.Press("Next");
    const auto isOnMap = [] { return Scenes::Active().Name() == "map_v3" && Game::CurrentState() == State::Map; };
    ASSERT_TRUE(play.RunUntil(isOnMap, 20));
    play.Run(2);

    Map_Controller::Instance()->OnLevelPress(1, 1);
    play.Run(1);
    play.Press("BtnStart");
    win();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::FindFirst<HUD_Facade>()->ResultsScreen().IsShown(); }, 10));
    play.Run(8);
    play.Press("Map");
    ASSERT_TRUE(play.RunUntil(isOnMap, 20));
    EXPECT_TRUE(Progress::levels().GetLevel(1, 1)->Complate);
    EXPECT_FALSE(Progress::levels().GetLevel(1, 2)->Locked);
    play.Run(3);
}
}
