#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/device/stand_ins.h"
#include "engine/render/renderer.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/missions.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/reconcile.h"
#include "game/map/briefing_locked.h"
#include "game/map/map_camera.h"
#include "game/map/weekly_missions.h"
#include "game/services/game_center.h"
#include "game/services/game_cloud_save_wrapper.h"
#include "game/shell/game_funcs.h"
#include "game/shell/scene_parameters.h"
#include "game/shell/screens.h"
#include "tests/game/map/world_map.h"
#include "tests/play/offscreen.h"

TEST_F(WorldMap, ALevelShowsItsBriefingAndStartsOnce) {
    Open();
    Tap(Map().GetCurrentPlanet().GetLevel_ItemByPackAndLevel(1, 1)->Top());
    Screen().Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), State::Briffing);
    EXPECT_EQ(Screen().Find<Text>("Title").GetText(), "LEVEL A1");
    EXPECT_EQ(Briefing().ViewKey(), BrieffingViewType::CommonView);

    struct Listener : Tracked {
        int loads = 0;
    } listener;
    Game::onSceneLoad().Add(listener, [&] { ++listener.loads; });
    Screen().Press("BtnStart");
    EXPECT_FALSE(Pointers::Press("BtnStart")); // the button is blocked for two seconds
    Screen().Run(0.2f);
    EXPECT_EQ(listener.loads, 1);
    EXPECT_EQ(Progress::levels().LastLoad_Level, 1);
}

TEST_F(WorldMap, AGiftBoxOnALevelDisappearsWhenItsTimeIsUp) {
    Begin(3);
    auto& levels = Progress::levels();
    levels.BoxOnLevel_Active = true;
    levels.BoxOnLevel_Pack = 1;
    levels.BoxOnLevel_Level = 2;
    levels.BoxOnLevel_StartTime = GameClock::Now();
    levels.GetLevel(1, 2)->SecondsInWhichLevelCompleted = 65;
    Screen().Open("map_v3");
    Screen().Run(1);
    Map().Planet->FastRotateTo(1, 2);
    Screen().Frames();
    Tap(Map().Planet->BoxOnMap->GetTransform().Position());
    Screen().Run(0.5f);
    EXPECT_EQ(Map().GetCurrentLevel(), 2) << "tapping the box selects its level";
    EXPECT_TRUE(Screen().Find("BoxOnMap").IsActive());
    EXPECT_EQ(Screen().Find<Text>("TxtTimeBest").GetText(), "01:05") << "the box doesn't hide the best time";
    levels.BoxOnLevel_StartTime = levels.BoxOnLevel_StartTime.AddHours(-LevelsConfig::Instance().BoxOnMap_LifeTime_Hour - 1);
    Map().OnLevelPress(1, 2);
    Screen().Run(1.2f);
    EXPECT_FALSE(levels.BoxOnLevel_Active);
    EXPECT_FALSE(Map().Planet->BoxOnMap->Object().IsActive());
}

TEST_F(WorldMap, TappingARocketPartSelectsItsLevel) {
    Begin(7);
    Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate = true;
    Screen().Open("map_v3");
    Screen().Run(1);
    const auto place = LevelsConfig::Instance().GetPackLevelsByRocketPartID(2);
    Map().Planet->FastRotateTo(place.Pack, place.Level);
    Screen().Frames();
    const auto& level = *Map().GetCurrentPlanet().GetLevel_ItemByPackAndLevel(place.Pack, place.Level);
    Tap(level.Object().Find("RocketPart_Connector")->GetTransform().Position());
    Screen().Run(0.5f);
    EXPECT_EQ(Game::CurrentState(), State::Briffing);
    EXPECT_EQ(Map().GetCurrentLevel(), place.Level);
}

TEST_F(WorldMap, ACountryButtonShowsItsStarsAndTurnsTheGlobe) {
    Open(3);
    const auto angleTo = [&](int pack) {
        const auto& level = Map().Planet->GetLevel_ItemByPackAndLevel(pack, 1)->GetTransform();
        return Angle(Map().Planet->MapCameraRotator->GetTransform().Rotation(), level.Rotation());
    };
    EXPECT_TRUE(Screen().Find("Country3").Find("Lock")->IsActive());
    EXPECT_FALSE(Screen().Find("Country1").Find("Lock")->IsActive());
    int won = 0;
    for (const auto& level : Progress::levels().GetPack(1)->Levels) won += level->StarsCurrent;
    EXPECT_TRUE(Screen().Find("Country1").Find("TxtStars")->Get<Text>()->GetText().ends_with(Format(" {}/24", won)));
    EXPECT_TRUE(Screen().Find("Country2").Find("TxtStars")->Get<Text>()->GetText().ends_with("/36")) << "arenas have no stars to win";
    ASSERT_GT(angleTo(3), 30);
    const auto isInView = [&](const char* country) { return Screen().Find(country).Get<Box>()->style == "selected"; };
    EXPECT_TRUE(isInView("Country1"));
    Screen().Press("Country3", 3);
    EXPECT_LT(angleTo(3), 5);
    EXPECT_TRUE(isInView("Country3"));
    EXPECT_FALSE(isInView("Country1"));
    PanelOf(State::Settings)->Show();
    EXPECT_FALSE(Map().UI->Locations->IsShowed());
}

TEST_F(WorldMap, StartingWithoutABombAsksFirst) {
    Open();
    for (const auto& slot : Progress::cars().GetCurrentCar()->bombsSlots) slot->UnEquip();
    Map().OnLevelPress(1, 1);
    Screen().Run(0.5f);
    Screen().Press("BtnStart", 0.4f);
    EXPECT_EQ(Game::CurrentState(), State::NoBombsEquiped);
    Screens::Back();
    EXPECT_EQ(Game::CurrentState(), State::Briffing);
    Screens::Back();
    EXPECT_EQ(Game::CurrentState(), State::Map);
    EXPECT_TRUE(Map().UI->BottomFunctionalUI().IsShowed());
}

TEST_F(WorldMap, TheBriefingOfTheNextLevelOpensAfterAWin) {
    Open(0);
    SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAfterWinLevel;
    Win(1, 1, 3);
    Screen().Open("map_v3");
    Screen().Run(4.5f);
    EXPECT_FALSE(Progress::levels().GetLevel(1, 1)->LevelNextAnim);
    EXPECT_EQ(Map().GetCurrentPack(), 1);
    EXPECT_EQ(Map().GetCurrentLevel(), 2);
    EXPECT_TRUE(Briefing().IsShowed());

    SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAfterWinLevel;
    Game::LoadLevel(1, 1, Game::Scenes::Level);
    ASSERT_TRUE(Screen().ComesTo("1_1"));
    Screen().Open("map_v3");
    Screen().Run(4.5f);
    EXPECT_FALSE(Briefing().IsShowed()) << "no next level after leaving a replayed one";
}

TEST_F(WorldMap, TheBriefingOfTheNextLevelOpensEvenIfItIsLocked) {
    Begin(8);
    for (int level = 1; level <= 5; ++level) Win(2, level, 1);
    Progress::levels().LastLoad_Pack = 2;
    Progress::levels().LastLoad_Level = 5;
    SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAfterWinLevel;
    Screen().Open("map_v3");
    Screen().Run(5);
    ASSERT_EQ(Briefing().ViewKey(), BrieffingViewType::Locked);
    const auto& closed = *Map().Planet->GetLevel_ItemByPackAndLevel(2, 6);
    EXPECT_EQ(Map().Planet->MapCameraRotator->GetTransform().Rotation(), closed.GetTransform().Rotation())
        << "the level is visible beside its briefing";
}

TEST_F(WorldMap, ChoosingALevelOrTurningTheGlobeCancelsTheNextBriefing) {
    Open(0);
    Win(1, 1, 3);
    for (const bool choosesLevel : {true, false}) {
        SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAfterWinLevel;
        Screen().Open("map_v3");
        Screen().Run(0.2f);
        if (choosesLevel) {
            Map().OnLevelPress(1, 1);
            Screen().Run(0.2f);
            Briefing().Hide();
        } else {
            Input::TouchDown({900, 600});
            Screen().Frames(2);
            Input::TouchMove({300, 600});
            Screen().Frames(2);
            Input::TouchUp();
        }
        Screen().Run(4.5f);
        EXPECT_FALSE(Briefing().IsShowed()) << choosesLevel;
        const Quat level = Map().Planet->GetLevel_ItemByPackAndLevel(1, 1)->GetTransform().Rotation();
        EXPECT_EQ(Map().Planet->MapCameraRotator->GetTransform().Rotation() == level, choosesLevel) << "the globe stays where the player turned it";
    }
}

TEST_F(WorldMap, ARequestedBriefingDoesntInterruptThePlayer) {
    Begin(5);
    for (const bool choosesLevel : {true, false}) {
        SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAndShowBrieffing;
        SceneParameters::Instance().openAfterLoadScene_Map_Pack = 1;
        SceneParameters::Instance().openAfterLoadScene_Map_Level = 3;
        Screen().Open("map_v3");
        Screen().Run(0.2f);
        choosesLevel ? Map().OnLevelPress(1, 5) : PanelOf(State::Settings)->Show();
        Screen().Run(1);
        EXPECT_EQ(Briefing().IsShowed(), choosesLevel) << "the briefing doesn't open behind the settings";
        if (!choosesLevel) Screen().Key("Escape");
        Screen().Run(0.5f);
        EXPECT_EQ(Screen().Find<Text>("Title").GetText(), choosesLevel ? "LEVEL A5" : "LEVEL A3");
    }
    SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAndShowBrieffing;
    Screen().Open("map_v3");
    Screen().Run(0.2f);
    PanelOf(State::WeeklyMissions)->Show(); // a weekly mission may lead to the garage
    Screen().Run(1);
    Screen().Open("map_v3");
    Screen().Run(1.5f);
    EXPECT_FALSE(Briefing().IsShowed()) << "the request belonged to the previous visit";
}

TEST_F(WorldMap, NoRatingIsRequestedWhileTheCinemaOpens) {
    Begin(5);
    Progress::game().RateUs_Shows = 1;
    Screen().Open("map_v3");
    Screen().Run(0.3f);
    Screen().Press("BtnCinema", 1);
    EXPECT_EQ(Game::CurrentState(), State::Cinema);
    EXPECT_FALSE(Map().UI->RateUsPanel()->IsShowed());
}

TEST_F(WorldMap, ARatingIsRequestedOnceADay) {
    Begin(5);
    for (const double hours : {0, 1, 24}) {
        AdvanceHours(hours);
        Screen().Open("map_v3");
        Screen().Run(2);
        EXPECT_EQ(Map().UI->RateUsPanel()->IsShowed(), hours == 24) << hours << " hours after the last visit; on the first, the store asked";
    }
}

/// After a while the map moves on to the next level, unless the player has opened another screen by then.
TEST_F(WorldMap, TheNextBriefingDoesntInterruptAnOpeningScreen) {
    Begin(5);
    Progress::game().isClickedRateUs = true;
    for (const float when : {1.9f, 2.1f, 2.2f}) {
        SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAfterWinLevel;
        Screen().Open("map_v3");
        Screen().Run(when);
        Screen().Press("BtnCinema", 0.7f);
        EXPECT_EQ(Game::CurrentState(), State::Cinema) << when;
    }
}

TEST_F(WorldMap, TheGlobeShowsTheRequestedLevelFromTheFirstFrame) {
    Begin(5);
    for (const auto opens : {Game::OpenAfterLoadMap::RotateToLevel, Game::OpenAfterLoadMap::RotateToLevelAndShowBrieffing}) {
        SceneParameters::Instance().openAfterLoadScene_Map = opens;
        SceneParameters::Instance().openAfterLoadScene_Map_Pack = 1;
        SceneParameters::Instance().openAfterLoadScene_Map_Level = 1;
        Screen().Open("map_v3");
        for (int frame = 0; frame < 90; ++frame) {
            const Quat wanted = Map().Planet->GetLevel_ItemByPackAndLevel(1, 1)->GetTransform().Rotation();
            EXPECT_LT(Angle(Map().Planet->MapCameraRotator->GetTransform().Rotation(), wanted), 1) << frame;
            Screen().Frames();
        }
    }
}

TEST_F(WorldMap, LeadsFromALockedBossToTheLevelToWinNext) {
    Begin(3);
    SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevel;
    SceneParameters::Instance().openAfterLoadScene_Map_Pack = 1;
    SceneParameters::Instance().openAfterLoadScene_Map_Level = 8;
    Screen().Open("map_v3");
    Screen().Run(1);
    EXPECT_FALSE(Map().UI->Brieffing->IsShowed()) << "first shows the boss";
    EXPECT_EQ(Screen().Find("Message").GetInChildren<Text>()->GetText(), "Win LEVEL A4 first");
    Screen().Run(3);
    EXPECT_TRUE(Map().UI->Brieffing->IsShowed());
    EXPECT_EQ(Map().GetCurrentLevel(), 4);
}

TEST_F(WorldMap, ClosedPlacesSayWhatOpensThem) {
    Open(2);
    const auto message = [&] { return Screen().Find("Message").GetInChildren<Text>()->GetText(); };
    Map().Planet->GetPlace(Map_PlaceMarker::Place::Cinema)->Press();
    EXPECT_EQ(message(), "Win LEVEL A5 first");
    Map().Planet->RotateTo(1, 4);
    Screen().Run(1.5f);
    Tap(Map().Planet->GetLevel_ItemByPackAndLevel(1, 4)->Top());
    EXPECT_EQ(message(), "Win LEVEL A3 first");
}

TEST_F(WorldMap, TheGlobeTurnsToANewlyAnnouncedPlace) {
    Begin(5);
    Progress::settings().cinemaNewContentShowed = false;
    SceneParameters::Instance().openAfterLoadScene_Map = Game::OpenAfterLoadMap::RotateToLevelAfterWinLevel;
    Screen().Open("map_v3");
    Screen().Run(0.5f);
    Screen().Press("Yes", 1);
    ASSERT_EQ(Game::CurrentState(), State::Cinema);
    const Quat cinema = Map().Planet->GetPlace(Map_PlaceMarker::Place::Cinema)->GetTransform().Rotation();
    EXPECT_LT(Angle(Map().Planet->MapCameraRotator->GetTransform().Rotation(), cinema), 2);
}

TEST_F(WorldMap, ABlockedRoadIsRepairedForItsPrice) {
    Open(8);
    for (int level = 1; level <= 5; ++level) Win(2, level, 3);
    auto& game = Progress::game();
    game.Alloy = 40;
    Map().GetCurrentPlanet().ReinitAllItmLevels();
    Map().OnLevelPress(2, 6);
    Screen().Run(0.5f);
    ASSERT_EQ(Briefing().ViewKey(), BrieffingViewType::Locked);
    const auto wasPlayed = [](const char* sound) { return std::ranges::count(Sound::TakePlayed(), sound) > 0; };
    for (const char* button : {"ButtonRepair", "BtnStart"}) {
        Screen().Press(button);
        EXPECT_TRUE(wasPlayed("event:/UI/ui_refuse")) << button;
    }
    EXPECT_FALSE(Progress::levels().GetLockedBlockByID(1)->IsUnlocked);
    EXPECT_EQ(game.Alloy, 40);

    game.Alloy = 150;
    const int stars = game.AllStars();
    Screen().Press("ButtonRepair");
    EXPECT_EQ(game.Alloy, 50);
    EXPECT_TRUE(wasPlayed("event:/UI/buy"));
    EXPECT_EQ(game.AllStars(), stars);
    Screen().Run(1.5f);
    EXPECT_EQ(Briefing().ViewKey(), BrieffingViewType::CommonView);
    EXPECT_FALSE(Map().GetCurrentPlanet().GetLevel_ItemByPackAndLevel(2, 6)->IsLocked());
}

TEST_F(WorldMap, TheShopShowsTheResourcesRightAfterARepair) {
    Open(8);
    for (int level = 1; level <= 5; ++level) Win(2, level, 3);
    Progress::game().Alloy = 100;
    Map().OnLevelPress(2, 6);
    Screen().Run(0.5f);
    Screen().Press("ButtonRepair");
    Screen().Press("BtnPremiumShop", 1.5f);
    EXPECT_TRUE(Scenes::FindObject("Alloy_Anim"));
}

TEST_F(WorldMap, AKeyUnlocksAnOptionalLevel) {
    Open(8);
    for (int level = 1; level <= 6; ++level) Win(2, level, 3);
    auto& game = Progress::game();
    game.SilverKeys = 0;
    Map().GetCurrentPlanet().ReinitAllItmLevels();
    EXPECT_FALSE(Map().GetCurrentPlanet().GetLevel_ItemByPackAndLevel(2, 8)->IsLocked()) << "the next level doesn't depend on the optional one";
    Map().OnLevelPress(2, 7);
    Screen().Run(0.5f);
    ASSERT_EQ(Briefing().ViewKey(), BrieffingViewType::Locked);
    Screen().Press("Keys_Use");
    EXPECT_EQ(Briefing().ViewKey(), BrieffingViewType::Locked);
    game.SilverKeys = 2;
    Screen().Press("Keys_Use", 0.5f);
    EXPECT_EQ(game.SilverKeys, 1);
    EXPECT_EQ(Briefing().ViewKey(), BrieffingViewType::CommonView);
    EXPECT_FALSE(Map().GetCurrentPlanet().GetLevel_ItemByPackAndLevel(2, 7)->IsLocked());
}

TEST_F(WorldMap, ALevelThatNeedsStarsShowsWhereToGetThem) {
    Open(8);
    int& stars = Progress::levels().GetLevel(1, 3)->StarsCurrent = 1;
    auto& asking = *LevelsConfig::Instance().GetLevelInfo(2, 1);
    struct Kept {
        int& stars;
        const int before = stars;
        ~Kept() { stars = before; }
    } kept{asking.StarsToOpen};
    asking.StarsToOpen = Progress::game().AllStars() + 1;
    Map().GetCurrentPlanet().ReinitAllItmLevels();
    Map().OnLevelPress(2, 1);
    Screen().Run(0.5f);
    ASSERT_EQ(Briefing().ViewKey(), BrieffingViewType::Locked);
    EXPECT_EQ(Screen().Find<Text>("Stars_Count_Text").GetText(), std::to_string(asking.StarsToOpen));
    Screen().Press("Stars_GoTo", 1.5f);
    EXPECT_EQ(Screen().Find<Text>("Title").GetText(), "LEVEL A3");

    stars = 2;
    Map().OnLevelPress(2, 1);
    Screen().Run(0.5f);
    EXPECT_EQ(Briefing().ViewKey(), BrieffingViewType::CommonView);
}

TEST_F(WorldMap, TheMapCanBeUsedAfterLeavingTheShopAtOnce) {
    Begin(5);
    Progress::game().VIP_Active = true;
    Progress::game().VIP_BuyTime = GameClock::Now();
    Screen().Open("map_v3");
    Screen().Run(1.5f);
    Screen().Press("VIP_obj");
    Screen().Key("Escape");
    Screen().Run(1);
    Screen().Press("BtnSetting");
}

TEST_F(WorldMap, TheCreditsAlwaysStartAtTheTop) {
    Open();
    const auto openCredits = [&] {
        PanelOf(State::Credits)->Show();
        Screen().Run(0.5f);
        return Screen().Find("Credits").Find("List")->Get<Widget>()->Center().y;
    };
    const float top = openCredits();
    Screen().Run(5);
    PanelOf(State::Credits)->Hide();
    EXPECT_EQ(openCredits(), top);
}

TEST_F(WorldMap, ACounterEndsAtTheActualAmount) {
    Open();
    auto& game = Progress::game();
    auto& bar = *UI_TopPane::Instance();
    const int before = game.Alloy;
    game.Alloy = before + 40;
    bar.ReInitResources(true); // counting starts after a second
    Screen().Run(0.3f);
    game.Alloy = before + 10;
    bar.ReInitResources(false);
    Screen().Run(3);
    SceneObject* counter = bar.Object().Find("Alloy_Anim");
    EXPECT_EQ(counter->GetInChildren<Text>()->GetText(), std::to_string(before + 10));
}

/// Checks the rewards that the briefing shows.
TEST_F(WorldMap, OnlyNewStarsPayTheFirstReward) {
    Open();
    const auto& config = *LevelsConfig::Instance().GetLevelInfo(1, 1);
    const auto saved = Progress::levels().GetLevel(1, 1);
    const auto rubies = [&] {
        for (const auto& reward : Brieffing::GetRewards(config, *saved))
            if (reward.enumType.Is<ResourcesType>() && reward.enumType.As<ResourcesType>() == ResourcesType::Ruby) return reward.quantity;
        return 0;
    };
    const int all = rubies();
    saved->stages.at(0)->missions.at(0)->countWin = 1;
    const int two = rubies();
    Win(1, 1, 3);
    EXPECT_GT(all, two);
    EXPECT_GT(two, rubies());
    EXPECT_GT(rubies(), 0);
}

TEST_F(WorldMap, AResetAsksFirstAndKeepsOnlyTheUserId) {
    Open(5);
    Progress::settings().idUser = "somebody";
    Screen().Press("BtnSetting", 0.5f);
    Screen().Press("Reset");
    Screen().Press("ResetNo");
    EXPECT_GT(Progress::game().AllStars(), 0);
    Screen().Press("Ads", 0.5f);
    Screen().Press("No", 0.5f);
    EXPECT_TRUE(Progress::settings().ShowGDPRads);
    Screen().Press("Reset");
    Screen().Press("ResetYes");
    EXPECT_EQ(Progress::game().AllStars(), 0);
    EXPECT_EQ(Progress::settings().idUser, "somebody");
    EXPECT_EQ(Scenes::Active().Name(), "Splash");
    EXPECT_TRUE(Game::States().empty());
    Screen().Open("PreSplash"); // restarts before the consent dialog is answered
    Screen().Run(3);
    EXPECT_FALSE(Progress::settings().ShowGDPRads) << "no answer must not count as consent";
}

/// Impatient players click a button twice, and the second click hits whatever has appeared there.
TEST_F(WorldMap, NoQuestionIsConfirmedByASecondClickAtTheSamePoint) {
    for (const bool isPortrait : {false, true}) {
        const Offscreen window(isPortrait ? 600 : 1280, isPortrait ? 1066 : 720);
        Open(5);
        const auto ask = [&](const char* button, const char* confirm) {
            const auto& clicked = Screen().Find<Widget>(button);
            Screen().Press(button, 1);
            const auto& confirming = Screen().Find(confirm);
            ASSERT_TRUE(Pointers::Reachable(confirming)) << confirm;
            for (float x = 0; x <= 1; x += 0.05f)
                for (float y = 0; y <= 1; y += 0.1f) {
                    const Widget* hit = Canvas::WidgetAt(clicked.CanvasTransform() * Vec2{x * clicked.Width(), y * clicked.Height()});
                    ASSERT_FALSE(hit && hit->GetTransform().IsChildOf(confirming.GetTransform())) << confirm << " at " << x << ", " << y;
                }
        };
        GameCenter::Login();
        Screen().Run(1);
        GameCloudSaveWrapper::Instance().SaveGameSave();
        Screen().Run(1);
        Screen().Press("BtnSetting", 0.5f);
        ask("Reset", "ResetYes");
        Screen().Press("Cloud", 2);
        ask("btnContinue", "btnYesCurrentProgress");
        Screen().Press("btnNoCurrentProgress", 1);
        ask("btnRecoverSave", "btnYes");
        Screen().Open("1_2");
        Screen().CountDown();
        Screen().Key("Escape");
        Screen().Run(1);
        ask("Leave", "LeaveLevel");
    }
}

TEST_F(WorldMap, SavingToTheCloudReportsItsResult) {
    Open(5);
    GameCenter::Login();
    Screen().Run(1);
    Screen().Press("BtnSetting", 0.5f);
    for (const auto& [failures, message] : {std::pair(10, "That didn't work. Please try again."), {0, "Saved."}}) {
        StandIns::Get().failingCommits = failures;
        Screen().Press("Cloud", 1);
        EXPECT_EQ(Screen().Find<Text>("Message").GetText(), message);
    }

    StandIns::Get().openSaveDelay = 2;
    Screen().Press("Cloud", 0.5f);
    Screen().Key("Escape");
    Screen().Run(3);
    EXPECT_FALSE(Pointers::Press("btnContinue")) << "the player has left the settings";
    StandIns::Get().openSaveDelay = 0;
    Screen().Press("BtnSetting", 0.5f);

    // After a reset, the player is offered the latest state of the old game.
    Win(1, 6, 3);
    auto& cloud = GameCloudSaveWrapper::Instance();
    cloud.SaveGameSave();
    Screen().Run(1);
    Screen().Press("Reset");
    Screen().Press("ResetYes");
    Screen().Run(1);
    ASSERT_TRUE(cloud.IsLoaded());
    EXPECT_EQ(Progress::Game::AllStarsFunc(*cloud.CloudProgressData().levels), 18);
}

/// Escape closes the dialog and doesn't reach the map behind it, where it would lead to the garage.
TEST_F(WorldMap, EscapeClosesWhateverCoversTheMap) {
    Open(5);
    struct Case {
        const char* what;
        std::function<void()> open;
    };
    const Case cases[] = {
        {"rate us", [&] { Map().UI->RateUsPanel()->Show(); }},
        {"a new screen", [&] { Pane_NewContent::Load(Map().UI->GetTransform())->Show(Pane_NewContent::NewContent::Arena); }},
        {"a save for another device", [&] { Screen().Press("BtnSave"); }},
        {"levels to download", [&] { Map().UI->paneDownloadAddressables->Show(3, [] {}); }},
    };
    const auto isFree = [] { return !Canvas::IsOverCanvas({float(Renderer::Width()) / 2, float(Renderer::Height()) / 2}); };
    for (const Case& each : cases) {
        each.open();
        Screen().Run(0.5f);
        EXPECT_FALSE(isFree()) << each.what;
        Screen().Key("Escape");
        Screen().Run(1);
        EXPECT_TRUE(isFree()) << each.what;
        ASSERT_EQ(Scenes::Active().Name(), "map_v3") << each.what;
        ASSERT_FALSE(Scenes::Find("Preloader")) << each.what;
    }
}

/// If a tutorial or a dialog covers the map, the key affects only that.
TEST_F(WorldMap, ReturnOpensTheNextLevelOnlyIfNothingCoversTheMap) {
    Open(5);
    Pane_NewContent::Load(Map().UI->GetTransform())->Show(Pane_NewContent::NewContent::Launchpad);
    Screen().Run(0.5f);
    Screen().Key("Return");
    Screen().Run(1);
    EXPECT_FALSE(Briefing().IsShowed());
    Screen().Key("Return");
    Screen().Run(0.5f);
    ASSERT_TRUE(Briefing().IsShowed());
    EXPECT_EQ(Screen().Find<Text>("Title").GetText(), "LEVEL A6");

    Map().GoToLevel(1, 3);
    Screen().Run(1);
    Screen().Open("map_v3");
    Screen().Run(1);
    Screen().Key("Return");
    Screen().Run(0.5f);
    ASSERT_TRUE(Briefing().IsShowed());
    EXPECT_EQ(Screen().Find<Text>("Title").GetText(), "LEVEL A3") << "the player has moved the car there";
}

TEST_F(WorldMap, ArrowKeysMoveFromLevelToLevel) {
    Open(5);
    const auto focusedLevel = [] { return Focus::Get() ? Focus::Get()->Get<Map_Level_Item>() : nullptr; };
    Screen().Key("Up");
    Screen().Frames(2);
    const Map_Level_Item* first = focusedLevel();
    ASSERT_TRUE(first) << "the focus starts on the globe";
    const Map_Level_Item* second = first;
    for (const char* key : {"Left", "Right", "Right"}) {
        if (second != first) break;
        Screen().Key(key);
        Screen().Frames(2);
        if (focusedLevel()) second = focusedLevel();
    }
    ASSERT_NE(second, first);
    const std::string title = "LEVEL " + second->Caption();
    Screen().Key("Return");
    Screen().Run(0.5f);
    ASSERT_TRUE(Briefing().IsShowed());
    EXPECT_EQ(Screen().Find<Text>("Title").GetText(), title);
    EXPECT_FALSE(Focus::Get()) << "the next press starts the level";
    PanelOf(State::Exit)->Show();
    Screen().Run(0.5f);
    Screen().Key("Down");
    Screen().Frames(2);
    EXPECT_TRUE(Focus::Get() && !focusedLevel()) << "levels behind a dialog can't be focused, even outside the screen";
}

TEST_F(WorldMap, AfterAMatchTheMapLeadsBackToTheArenaOrToALevel) {
    Begin(1);
    Win(2, 3, 1);
    const auto comeFromArena = [&] {
        Progress::levels().LastLoad_Pack = 2;
        Progress::levels().LastLoad_Level = 206;
        Screen().Open("map_v3");
        Screen().Run(1);
    };
    comeFromArena();
    EXPECT_TRUE(Map().ArenaOfCar());
    PanelOf(State::WeeklyMissions)->Show();
    dynamic_cast<Map_UI_WeeklyMission&>(*PanelOf(State::WeeklyMissions)).GoTo(Map_UI_WeeklyMission::Type::WinStages);
    Screen().Run(1);
    EXPECT_EQ(Screen().Find<Text>("Title").GetText(), "LEVEL A2") << "a mission about levels leads to a level";

    Briefing().Hide();
    Map().Planet->FastRotateTo(1, 1);
    Screen().Run(0.5f);
    Screen().Press("BtnCenteringToCar", 2);
    const auto& level = *Map().Planet->GetLevel_ItemByPackAndLevel(1, 2);
    EXPECT_EQ(Map().Planet->MapCameraRotator->GetTransform().Rotation(), level.GetTransform().Rotation()) << "the car has left the arena";

    comeFromArena();
    Map().Planet->FastRotateTo(1, 8); // locked
    Screen().Key("Return");
    Screen().Run(0.5f);
    ASSERT_TRUE(Briefing().IsShowed()) << "the arena is out of view";
    EXPECT_EQ(Screen().Find<Text>("Title").GetText(), "LEVEL A2");

    comeFromArena();
    Screen().Key("Return");
    EXPECT_TRUE(Screen().ComesTo("arenaLobby_scene"));
}

/// Screens open and close in any order, by buttons and by Escape, and leave nothing behind.
TEST_F(WorldMap, RandomPressesAlwaysLeadBackToTheMap) {
    Begin(5);
    Progress::game().VIP_Active = true;
    Progress::game().VIP_BuyTime = GameClock::Now();
    Screen().Open("map_v3");
    Screen().Run(1);
    for (const auto& slot : Progress::cars().GetCurrentCar()->bombsSlots) slot->UnEquip(); // so that starting a level opens a dialog instead
    const std::vector<std::function<void()>> actions = {
        [&] { Map().OnLevelPress(1, Random::Range(1, 9)); },
        [&] { Pointers::Press("BtnStart"); },
        [&] { Pointers::Press("BtnCenteringToCar"); },
        [&] { PanelOf(State::Exit)->Show(); },
        [&] {
            if (PanelOf(State::Exit)->IsShowed()) Pointers::Press("Stay");
        },
        [&] {
            if (Game::CurrentState() != State::Map) Screen().Key("Escape"); // on the map itself it leads to the garage
        },
        [&] { Pointers::Press("BtnSetting"); },
        [&] {
            for (const char* way : {"Makers", "Follow", "Ads"}) Pointers::Press(way);
        },
        [&] {
            for (const char* way : {"BtnDailyBonus", "BtnWeeklyMissions", "BtnCinema"}) Pointers::Press(way);
        },
        [&] {
            for (const char* way : {"Day1", "Goto_Btn", "BtnFilms", "BtnRewards", "TakeReward_Btn", "BtnTake"}) Pointers::Press(way);
        },
        [&] { Pointers::Press("BtnBack"); },
        [&] {
            for (const char* way : {"VIP_obj", "BtnClose", "Close"}) Pointers::Press(way);
        },
    };
    for (int step = 0; step < 400; ++step) {
        actions[size_t(Random::Range(0, int(actions.size())))]();
        Screen().Frames(Random::Range(1, 12));
    }
    Screen().Run(3);
    for (int i = 0; i < 10 && Game::CurrentState() != State::Map; ++i) {
        if (PanelOf(State::Exit)->IsShowed()) PanelOf(State::Exit)->Hide();
        else Screens::Back();
        Screen().Run(0.2f);
    }
    EXPECT_EQ(Game::States(), std::vector{State::Map});
    EXPECT_TRUE(Map().UI->BottomFunctionalUI().IsShowed());
    EXPECT_TRUE(UI_TopPane::Instance()->IsShowed());
    EXPECT_FALSE(Briefing().IsShowed());
}
