#include "engine/app/app.h"
#include "engine/core/workers.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/effects.h"
#include "engine/ui/visuals.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/leagues.h"
#include "game/data/config/preloader.h"
#include "game/data/progress/levels.h"
#include "game/foundation/localization.h"
#include "game/level/level_controller.h"
#include "game/shell/preloader.h"
#include "tests/game/started_game.h"
#include "tests/play/offscreen.h"

#include <gtest/gtest.h>

#include <atomic>
#include <set>
#include <thread>

namespace {
using State = Game::GameState;

std::string LoadedScenes() {
    std::string names;
    for (const auto& scene : Scenes::All()) names += scene->Name() + " ";
    return names;
}

class Loading : public testing::Test {
protected:
    Loading() { Game::currentGameScene = Game::Scenes::Map; }
    bool ComesTo(const char* scene) {
        return _play.RunUntil([&] { return Scenes::Active().Name() == scene; }, 10);
    }
    /// Returns how far the jaws of the scene transition are closed; 0 while they're hidden.
    static float Bite() {
        const SceneObject* jaws = Scenes::FindObject("_sceneJaws", Scenes::Which::All);
        const Jaws* between = jaws ? jaws->GetInChildren<Jaws>() : nullptr;
        return between && between->Object().IsActive() ? between->bite : 0;
    }
    static bool IsCovered() { return dynamic_cast<Jaws*>(Canvas::WidgetAt({960, 540})); }
    StartedGame _play;
};
}

TEST_F(Loading, JawsCloseOverTheOldSceneAndOpenOnTheNewOne) {
    Game::LoadScene(Game::Scenes::Map);
    _play.Frames(3);
    EXPECT_TRUE(IsCovered()) << "a second press must not act in the old scene";
    float widest = 0;
    ASSERT_TRUE(_play.RunUntil(
        [&] {
            widest = std::max(widest, Bite());
            if (Scenes::Find("Preloader")) return true;
            EXPECT_EQ(Time::Scale(), 0) << "the old scene must not go on behind the jaws";
            return false;
        },
        0.35f));
    EXPECT_EQ(widest, 1) << "the jaws cover the old scene before it's unloaded";
    ASSERT_TRUE(ComesTo("map_v3"));
    EXPECT_GT(Bite(), 0.5f);
    EXPECT_FALSE(IsCovered()) << "the new scene can be used at once";
    Frame::AdvanceAndDraw(0.3f); // the new scene's meshes are uploaded
    EXPECT_GT(Bite(), 0.5f) << "a slow first picture must not skip the animation";
    _play.Run(0.4f);
    EXPECT_EQ(Bite(), 0);
}

TEST_F(Loading, JawsOfTheTransitionDontMoveThoseOfAPanel) {
    Game::LoadScene(Game::Scenes::ArenaLobby);
    ASSERT_TRUE(ComesTo("arenaLobby_scene"));
    EXPECT_GT(Bite(), 0.5f) << "the transition moves its own jaws, not those of the panel";
}

TEST_F(Loading, ALevelIsLoadedOnceHoweverOftenItIsRequested) {
    Game::LoadLevel(1, 1, Game::Scenes::Level);
    for (int frame = 0; frame < 240; ++frame) {
        Game::LoadLevel(1, 2, Game::Scenes::Level);
        Game::LoadScene(Game::Scenes::Map);
        _play.Frames();
        if (Scenes::Find("Level_System") && !Scenes::Find("Preloader")) break;
    }
    EXPECT_EQ(LoadedScenes(), "1_1 HUD_v1 Level_System lasting ");
    EXPECT_EQ(Progress::levels().LastLoad_Level, 1);
    EXPECT_EQ(Game::States(), std::vector{State::Level});
    EXPECT_EQ(Scenes::Active().Name(), "1_1");
}

TEST_F(Loading, AMissingLevelLeadsToTheMap) {
    _play.ExpectError("7_7 scene doesn't exists!");
    _play.ExpectError("scene doesn't exists!");
    Game::LoadLevel(7, 7, Game::Scenes::Level);
    EXPECT_NE(Progress::levels().LastLoad_Pack, 7);
    ASSERT_TRUE(ComesTo("map_v3"));
    _play.Run(1);
    Game::LoadScene(Game::Scenes::Arena2);
    _play.Run(2);
    EXPECT_EQ(LoadedScenes(), "map_v3 lasting ") << "stays on the map";
    EXPECT_EQ(Game::currentGameScene, Game::Scenes::Map);
    EXPECT_EQ(Game::CurrentState(), State::Map);
}

TEST_F(Loading, AMissingSceneLeadsToTheMapEvenWithoutATransition) {
    const std::function<void()> ways[] = {[] { Game::LoadSceneAtOnce(Game::Scenes::Arena2); },
                                          [] { Game::LoadSceneAtOnce(Game::Scenes::Arena2, LoadMode::Additive); }};
    _play.ExpectError("scene doesn't exists!");
    for (const auto& ask : ways) {
        _play.Open("flat");
        ask();
        EXPECT_TRUE(ComesTo("map_v3"));
        _play.Run(1);
        EXPECT_EQ(Game::currentGameScene, Game::Scenes::Map);
    }
}

TEST_F(Loading, ALevelThatCantBeBuiltLeadsToTheMap) {
    Scenes::AddProvider([](const std::string& name, auto&, bool checkOnly) -> bool {
        if (name == "1_99" && !checkOnly) throw std::runtime_error("a damaged file");
        return name == "1_99";
    });
    _play.ExpectError("a damaged file");
    _play.ExpectError("GetLevel | NOT FOUND");
    _play.ExpectError("There is no scene \"1_99\"");
    Game::LoadLevel(1, 99, Game::Scenes::Level);
    EXPECT_TRUE(ComesTo("map_v3"));
    _play.Run(1);
    EXPECT_EQ(Game::CurrentState(), State::Map);
    EXPECT_EQ(Bite(), 0);
}

TEST_F(Loading, QuittingEndsALoadAtAnyTime) {
    for (const int frames : {0, 1, 2, 15, 16, 17, 30, 65, 78, 79, 80, 95, 115}) {
        SCOPED_TRACE(frames);
        _play.Open("flat");
        Game::LoadLevel(1, 1, Game::Scenes::Level);
        _play.Frames(frames);
        Scenes::Load("ExitScene");
        _play.Run(2);
        EXPECT_EQ(LoadedScenes(), "ExitScene lasting ");
        EXPECT_EQ(Time::Scale(), 1);
    }
    EXPECT_TRUE(App::IsQuitting());
}

TEST(LoadingScreen, OpensOnlyWhenItsCarIsReadyEvenOnABusyMachine) {
    struct Crowd { // keeps all workers busy, so that the car can't be built
        Crowd() {
            for (unsigned i = 0; i < std::max(2u, std::thread::hardware_concurrency()); ++i) Workers::Run([this] { isThere.wait(true); });
        }
        ~Crowd() {
            isThere = false;
            isThere.notify_all();
            Workers::Finish();
        }
        std::atomic<bool> isThere = true;
    };
    const Offscreen window(320, 180);
    StartedGame play;
    auto crowd = std::make_unique<Crowd>();
    Game::LoadLevel(1, 1, Game::Scenes::Level);
    ASSERT_TRUE(play.RunUntil([] { return Scenes::Find("Preloader"); }));
    const auto& mouth = play.Find<Jaws>("Jaws");
    play.Frames(20);
    EXPECT_EQ(mouth.bite, 1);
    crowd.reset();
    play.Run(0.5f);
    EXPECT_EQ(mouth.bite, 0);
    EXPECT_TRUE(play.Find<Image>("CarImg").IsDrawn());
}

TEST(LoadingScreen, EveryPictureThatTablesNameHasATemplate) {
    auto names = LeaguesConfig::Instance()._preloaderBackGrounds;
    for (const auto& pack : LevelsConfig::Instance().Packs) names.insert(names.end(), pack.LocationSprites.begin(), pack.LocationSprites.end());
    for (const auto& screen : PreloaderConfig::Instance().SpecPreloaders) names.push_back(screen.spr);
    EXPECT_GT(names.size(), 7u);
    for (const std::string& name : names) {
        ASSERT_TRUE(name.starts_with("picture:")) << name;
        EXPECT_TRUE(Templates::Find("pictures/" + name.substr(8))) << name;
    }
}

TEST(LoadingScreen, ShowsEveryTipBeforeOneIsRepeated) {
    StartedGame play;
    Game::LoadLevel(1, 1, Game::Scenes::Level);
    ASSERT_TRUE(play.RunUntil([] { return Scenes::Find("Preloader"); }));
    auto& screen = *Scenes::FindFirst<Preloader>();
    const auto textOf = [](const char* key) { return "<icon=lightbulb-o> " + Localizator::ByKey(key); };
    const auto showUntilRepeated = [&] {
        std::set<std::string> tips;
        std::string last;
        for (; tips.insert(Preloader::Tip()).second; screen.Init(Game::Scenes::Map)) last = Preloader::Tip();
        EXPECT_NE(Preloader::Tip(), last) << "not even when they begin again";
        return tips;
    };
    const auto first = showUntilRepeated();
    EXPECT_GE(first.size(), 7u);
    EXPECT_FALSE(first.contains(textOf("TIP_4"))) << "new players have no items to merge";
    Win(1, 1, 3);
    const auto all = showUntilRepeated();
    EXPECT_GT(all.size(), first.size());
    EXPECT_TRUE(all.contains(textOf("TIP_4")));
    EXPECT_FALSE(all.contains(textOf("TIP_9"))) << "the arena isn't open yet";
}

TEST(LoadingScreen, TellsHowToHurtTheBoss) {
    StartedGame play;
    Game::LoadLevel(1, 1, Game::Scenes::Level);
    ASSERT_TRUE(play.RunUntil([] { return Scenes::Find("Preloader"); }));
    auto& screen = *Scenes::FindFirst<Preloader>();
    int bosses = 0;
    for (const auto& pack : LevelsConfig::Instance().Packs)
        for (const auto& level : pack.Levels) {
            if (!level.IsBossLevel()) continue;
            ++bosses;
            Progress::levels().LastLoad_Pack = pack.Pack;
            Progress::levels().LastLoad_Level = level.Level;
            screen.Init(Game::Scenes::Level);
            const std::string key = "TIP_" + EnumName(level.LevelMission.BossType);
            EXPECT_NE(Localizator::ByKey(key), key);
            EXPECT_TRUE(Preloader::Tip().ends_with(Localizator::ByKey(key))) << Preloader::Tip();
        }
    EXPECT_EQ(bosses, 5);
}
