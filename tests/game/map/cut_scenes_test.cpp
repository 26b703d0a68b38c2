#include "engine/core/random.h"
#include "engine/sound/sound.h"
#include "engine/ui/pointers.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/rewards.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/weekly.h"
#include "game/map/cinema.h"
#include "game/map/map_camera.h"
#include "game/shell/scene_parameters.h"
#include "tests/game/data/campaign.h"
#include "tests/game/map/world_map.h"

namespace {
class MapCutScenes : public WorldMap {
protected:
    static bool HasShipLeft(int id) { return Progress::levels().GetUFOInMapByID(id)->isAnimaited; }
    bool HasLetterbox() { return Map().UI->Object().Find("CinematicLines")->IsActive(); }
    /// Checks that the whole map can be used again.
    void ExpectMap() {
        EXPECT_EQ(Game::States(), std::vector{State::Map});
        EXPECT_FALSE(HasLetterbox());
        const auto buttons = Pointers::Pressable();
        for (const char* button : {"BtnGarage", "BtnSetting"})
            EXPECT_NE(std::ranges::find(buttons, button, &SceneObject::Name), buttons.end()) << button;
        const Quat before = Map().Planet->MapCameraRotator->GetTransform().Rotation();
        Input::TouchDown({640, 300});
        Screen().Frames(2);
        Input::TouchMove({500, 300});
        Screen().Frames(3);
        Input::TouchUp();
        EXPECT_NE(before, Map().Planet->MapCameraRotator->GetTransform().Rotation()) << "dragging turns the globe";
    }
};
}

TEST_F(MapCutScenes, TheMapCanBeUsedAfterWatchingOrSkipping) {
    struct Case {
        bool rocket, ship, destroyed; ///< which cut scenes are due
        int skipAt;                   ///< in frames; -1 if the cut scene is watched to its end
        bool shipLeaves;
    };
    std::vector<Case> cases = {{true, true, false, -1, true}, {true, false, false, -1, false}, {false, true, false, -1, true}};
    for (const int frame : {0, 1, 2, Random::Range(3, 250)}) {
        cases.push_back({true, true, false, frame, true});
        cases.push_back({false, true, false, frame, true});
        cases.push_back({false, true, true, frame, false});
    }
    cases.push_back({false, false, true, -1, false});
    for (const Case& each : cases) {
        SCOPED_TRACE(Format("rocket {}, ship {}, destroyed {}, skipped at {}", each.rocket, each.ship, each.destroyed, each.skipAt));
        Begin(CountLevels(1));
        Progress::levels().GetUFOInMapByID(1)->isAnimaited = !each.ship;
        SceneParameters::Instance().isShowRocketAfterLevelCinematicWithGator = each.rocket;
        if (each.destroyed) Win(2, 6, 1);
        Screen().Open("map_v3");
        if (each.skipAt >= 0) {
            Screen().Frames(each.skipAt);
            if (Game::CurrentState() == State::Cinematics) Map().UI->CinematicLines->Skip();
        }
        if (each.destroyed) {
            ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Cinematics; }, 5));
            ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Map || Game::CurrentState() == State::LaunchPad; }, 60));
            EXPECT_EQ(Game::CurrentState(), State::LaunchPad) << "the cut scene has to lead to the launch pad";
            EXPECT_TRUE(Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate);
            EXPECT_TRUE(Progress::game().GetRocketPart(1)->IsFound);
            EXPECT_EQ(Game::States(), std::vector{State::LaunchPad});
            continue;
        }
        ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Map; }, 20));
        Screen().Run(1);
        EXPECT_EQ(HasShipLeft(1), each.shipLeaves || !each.ship);
        ExpectMap();
    }
}

TEST_F(MapCutScenes, TheFriendsAreAbductedAndSetDownOnlyOnce) {
    for (const int skipAt : {-1, 0, 1, Random::Range(2, 250)}) {
        SCOPED_TRACE(skipAt);
        Begin(1);
        auto& game = Progress::game();
        game.Tutorial_Players_CinematicShowed = game.Tutorial_Players_CinematicAtMapShowed = false;
        Game::LoadMapOrCutScene();
        ASSERT_TRUE(Screen().RunUntil([] { return Scenes::Active().Name() == "gator_ufo_cinematic"; }, 5));
        const auto skip = [&] {
            if (skipAt < 0) return;
            Screen().Frames(skipAt);
            EXPECT_TRUE(Screen().RunUntil([] { return Pointers::Press("CinematicSkip_But"); }, 0.1f));
        };
        skip();
        ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Cinematics; }, 20));
        EXPECT_FALSE(Scenes::FindObject("mapCarsGO")) << "the friends aren't on the map yet";
        skip();
        ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Map; }, 20));
        Screen().Run(1);
        EXPECT_TRUE(Scenes::FindObject("mapCarsGO"));
        EXPECT_FALSE(Scenes::FindObject("mapCarsCinematicGO"));
        ExpectMap();
        Screen().Open("map_v3");
        Screen().Run(0.5f);
        EXPECT_EQ(Game::States(), std::vector{State::Map}) << "the cut scene isn't repeated";
    }
}

TEST_F(MapCutScenes, TheRocketIsRebuiltFromPartsFoundInLevels) {
    Begin(CountLevels(1));
    for (int level = 1; level <= 11; ++level) Win(2, level, 3);
    auto& game = Progress::game();
    game.Tutorial_RocketDestroy_Cinematic_Compleate = true;
    game.GetRocketPart(1)->IsFound = true;
    game.VIP_Active = true; // the VIP badge must not cover the tabs
    game.VIP_BuyTime = GameClock::Now();
    for (int part = 1; part <= 5; ++part) {
        SCOPED_TRACE(part);
        Screen().Open("launchPad_v1");
        Screen().Run(1);
        for (const char* tab : {"BtnLaunch", "BtnBuild"}) Screen().Press(tab, 0.5f);
        EXPECT_FALSE(game.isReceivedRewardForRestoredRocket);
        Screen().Press("InstallBut");
        EXPECT_TRUE(game.GetRocketPart(part)->IsInstalled);
        EXPECT_FALSE(Pointers::Press("InstallBut")) << "the part is installed already";
        if (part == 5) break;
        Screen().Press(part == 1 ? "Cabin" : part == 2 ? "Tank" : part == 3 ? "Fins" : "Engine");
        Screen().Press("FindBut");
        ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Briffing; }, 20)) << "leads to the briefing of the part's level";
        const auto place = LevelsConfig::Instance().GetPackLevelsByRocketPartID(part + 1);
        EXPECT_EQ(Map().GetCurrentPack(), place.Pack);
        EXPECT_EQ(Map().GetCurrentLevel(), place.Level);
        game.GetRocketPart(part + 1)->IsFound = true; // as if found in its level
    }
    const auto boxes = [] { return RewardUnboxing() && Game::CurrentState() == State::Unboxing; };
    Screen().Run(1.6f);
    Screen().Press("Yes");
    EXPECT_TRUE(boxes());
    EXPECT_TRUE(game.isReceivedRewardForRestoredRocket);
    Sound::TakePlayed();
    Screen().Open("launchPad_v1");
    Screen().Run(2);
    EXPECT_EQ(std::ranges::count(Sound::TakePlayed(), "event:/UI/upgrade"), 0) << "the parts aren't installed again";
    EXPECT_FALSE(Pointers::Press("Yes")) << "the reward is given only once";
    EXPECT_FALSE(Pointers::Press("FindBut")) << "no part is missing";
}

TEST(LaunchPad, ARocketWithoutPartsIsNotComplete) {
    Play play("launchPad_v1"); // opened directly, before the saved game has any rocket parts
    ASSERT_TRUE(Progress::game().RocketParts.empty());
    play.Run(2);
    EXPECT_FALSE(Pointers::Press("Yes"));
    EXPECT_FALSE(Progress::game().isReceivedRewardForRestoredRocket);
}

TEST_F(MapCutScenes, TheGlobeReturnsToTheArenaWhereTheCarIs) {
    Begin(CountLevels(1));
    Progress::levels().GetUFOInMapByID(1)->isAnimaited = false;
    Progress::levels().LastLoad_Pack = 2;
    Progress::levels().LastLoad_Level = 201;
    Screen().Open("map_v3");
    Screen().Run(0.5f);
    ASSERT_EQ(Game::CurrentState(), State::Cinematics);
    ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Map; }, 20));
    Screen().Run(1.5f);
    const Quat arena = Map().Planet->GetPlace(Map_PlaceMarker::Place::Arena)->GetTransform().Rotation();
    EXPECT_LT(Angle(Map().Planet->MapCameraRotator->GetTransform().Rotation(), arena), 2);
}

TEST_F(MapCutScenes, ReplayingACutSceneReturnsToTheCinema) {
    Begin(CountLevels(1));
    Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate = true;
    Screen().Open("map_v3");
    Screen().Run(1);
    const auto replay = [&](const std::string& film, int skipAt) {
        SCOPED_TRACE(Format("{} {}", film, skipAt));
        if (Game::CurrentState() == State::Map) {
            Screen().Press("BtnCinema");
            Screen().Run(1);
            Screen().Press("BtnFilms");
            Screen().Run(1);
        }
        ASSERT_EQ(Game::CurrentState(), State::Cinema);
        auto* cinema = dynamic_cast<Map_UI_Cinema*>(Map().UI->Cinema.Get());
        ASSERT_TRUE(cinema);
        const auto opacity = [&] { return cinema->Get<Widget>()->ShownOpacity(); };
        cinema->ShowCinematic(film);
        cinema->ShowCinematic(film);
        ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Cinematics; }, 1));
        EXPECT_EQ(Game::States(), (std::vector{State::Map, State::Cinematics}));
        EXPECT_TRUE(Scenes::Find(film)) << "the globe isn't visible";
        EXPECT_EQ(opacity(), 0) << "nothing covers the cut scene";
        if (skipAt >= 0) {
            Screen().Frames(skipAt);
            Map().UI->CinematicLines->Skip();
        } else {
            Screen().Run(4);
            EXPECT_EQ(Game::CurrentState(), State::Cinematics) << "the cut scene plays";
        }
        ASSERT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Cinema; }, 20));
        for (int frame = 0; frame < 60; ++frame) {
            EXPECT_EQ(opacity(), 1) << "neither the cut scene nor the globe is visible in frame " << frame;
            Screen().Frames();
        }
        EXPECT_EQ(Game::States(), (std::vector{State::Map, State::Cinema}));
        EXPECT_FALSE(Scenes::Find(film));
        EXPECT_TRUE(Scenes::FindObject("FilmList")) << "returns to the list of cut scenes";
        EXPECT_FALSE(HasLetterbox());
    };
    for (const int skipAt : {0, 1, 2, 100}) replay("launchPad_cinematic", skipAt);
    for (const auto& film : CinemaConfig::Instance().cinematics)
        if (Scenes::Exists(film.sceneName)) replay(film.sceneName, -1);
    EXPECT_FALSE(SceneParameters::Instance().isShowRocketAfterLevelCinematicWithGator) << "a replay must not continue the story";
    Screen().Press("BtnBack", 0.5f);
    ExpectMap();
}

TEST_F(MapCutScenes, UnlockedCutScenesStayUnlocked) {
    Begin(CountLevels(1));
    Screen().Open("map_v3");
    Screen().Run(1);
    Progress::cinema().GetCinematicByType(CinemaConfig::CinematicNameType::BOSS_1_INTRO)->isUnlocked = true;
    for (const char* visit : {"first", "second", "third"}) {
        for (const char* button : {"BtnCinema", "BtnFilms"}) Screen().Press(button, 1);
        const auto films = Screen().Find("FilmList").GetAllInChildren<Map_UI_Cinema_Cinematic>();
        EXPECT_TRUE(films.at(size_t(CinemaConfig::CinematicNameType::BOSS_1_INTRO))->Get<Button>()->IsInteractable()) << visit;
        EXPECT_FALSE(films.at(size_t(CinemaConfig::CinematicNameType::BOSS_2_INTRO))->Get<Button>()->IsInteractable()) << visit;
        Screen().Press("BtnBack", 1);
    }
}

TEST_F(MapCutScenes, AnUnlockedCutSceneDownloadsItsLevel) {
    Begin(CountLevels(1));
    Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate = true;
    Screen().Open("map_v3");
    Screen().Run(1);
    ASSERT_FALSE(Scenes::Exists("cinema_boss_1"));
    Progress::cinema().GetCinematicByType(CinemaConfig::CinematicNameType::BOSS_1_INTRO)->isUnlocked = true;
    for (const char* button : {"BtnCinema", "BtnFilms"}) Screen().Press(button, 1);
    auto& film = *Screen().Find("FilmList").GetAllInChildren<Map_UI_Cinema_Cinematic>().at(size_t(CinemaConfig::CinematicNameType::BOSS_1_INTRO));
    EXPECT_TRUE(film.IsUnlocked());
    film.Watch_Press();
    Screen().Run(0.5f);
    Screen().Press("btnDownload");
    EXPECT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Cinematics; }, 20));
}
