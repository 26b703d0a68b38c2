#include "engine/animation/look_file.h"
#include "engine/core/random.h"
#include "engine/core/workers.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_reader.h"
#include "engine/sound/mixer.h"
#include "engine/ui/pointers.h"
#include "game/actors/wagons.h"
#include "game/cinematics/cinematic.h"
#include "game/data/config/recurring.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/foundation/pool_v2.h"
#include "game/hud/hud_facade.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/shell/game.h"
#include "game/shell/scene_parameters.h"
#include "game/ui/stage_camera.h"
#include "game/weapons/bomb.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
constexpr int Watched = -1;

/// Watches all cut scenes, or skips each of them `skipAt` frames after its start, until the condition is met. Returns false if that
/// takes too long. Also checks that there is always a sound listener.
bool RunThrough(Play& play, int skipAt, const std::function<bool()>& until, float seconds) {
    int frames = 0;
    for (int left = int(seconds * 60); left > 0; --left) {
        if (until()) return true;
        const auto* level = Level_Controller::Instance();
        frames = level && level->CinematicStart ? frames + 1 : 0;
        if (skipAt != Watched && frames > skipAt) Pointers::Press("CinematicSkip_But");
        play.Frames();
        const auto isOpening = [](const ILevelCinematic* film) {
            return film->When() == ILevelCinematic::Moment::BossIntro || film->When() == ILevelCinematic::Moment::Cocoon;
        };
        if (level && std::ranges::none_of(Scenes::FindAll<ILevelCinematic>(), isOpening))
            EXPECT_TRUE(level->Player()) << "the level is never seen without the player's car";
        EXPECT_TRUE(Scenes::FindFirst<SoundListener>());
        if (const auto* aim = Scenes::FindFirst<CameraAim>())
            EXPECT_GT(aim->GetTransform().LocalPosition().Length(), 1) << "the camera is never at the origin";
    }
    return false;
}
bool HasLetterbox() { return Scenes::FindFirst<Letterbox>() != nullptr; }
}

TEST(Cinematics, BossIntroAndRescueArePlayedOnlyOnce) {
    for (const int skipAt : {Watched, 0, 1, 2, Random::Range(3, 200)}) {
        SCOPED_TRACE(skipAt);
        Play play("1_8");
        SceneParameters::Instance().isShowRocketAfterLevelCinematicWithGator = false;
        ASSERT_TRUE(play.RunUntil([] { return Level_Controller::Instance() && Level_Controller::Instance()->CinematicStart; }, 2));
        EXPECT_FALSE(Level_Controller::Instance()->Player()) << "the player's car appears after the intro";
        ASSERT_TRUE(RunThrough(play, skipAt, Fight::IsGamePlay, skipAt == Watched ? 13 : 9));
        EXPECT_FALSE(HasLetterbox());
        auto& level = *Level_Controller::Instance();
        level.OnWinLevel();
        const auto& results = Scenes::FindFirst<HUD_Facade>()->ResultsScreen();
        ASSERT_TRUE(RunThrough(
            play, skipAt, [&] { return results.IsShown(); }, skipAt == Watched ? 22 : 13));
        EXPECT_FALSE(HasLetterbox());
        const auto saved = Progress::levels().GetLevel(1, 8);
        EXPECT_TRUE(saved->IsKilledBoss && saved->IsKilledBossCinematic);
        EXPECT_TRUE(Progress::cars().GetCarInfo(int(Cars::GATOR))->Buyed);
        EXPECT_TRUE(SceneParameters::Instance().isShowRocketAfterLevelCinematicWithGator);

        play.Open("1_8");
        ASSERT_TRUE(play.RunUntil(Fight::IsGamePlay, 6)) << "the intro isn't repeated";
        Level_Controller::Instance()->OnWinLevel();
        EXPECT_TRUE(play.RunUntil([] { return Scenes::FindFirst<HUD_Facade>()->ResultsScreen().IsShown(); }, 3));
        SceneParameters::Instance().isShowRocketAfterLevelCinematicWithGator = false;
    }
}

/// Otherwise its music would continue during the countdown and delay the level's music.
TEST(Cinematics, SkippingACutSceneStopsItsSound) {
    Play play;
    ASSERT_TRUE(Mixer::Get().Start(true));
    auto& film = play.Make<LevelCinematic>("cinematics/boss_1_intro");
    const auto& music = *film.Object().Find("Threat")->Get<SoundEmitter>();
    const auto playSounds = [&](float seconds) {
        for (float left = seconds; left > 0; left -= 1 / 60.0f) {
            play.Frames();
            Workers::Finish(); // sounds are rendered on demand
            Mixer::Get().ReadSamples(1 / 60.0f);
        }
    };
    film.Play({});
    playSounds(3);
    ASSERT_TRUE(music.IsSounding());
    film.Skip();
    playSounds(0.2f);
    EXPECT_FALSE(music.IsSounding());
    Mixer::Get().Stop();
}

TEST(Cinematics, NoCarsDriveThroughTheBossDefeat) {
    Play play("1_8");
    ASSERT_TRUE(play.RunUntil(
        [] {
            Pointers::Press("CinematicSkip_But");
            return Fight::IsGamePlay();
        },
        9));
    auto& level = *Level_Controller::Instance();
    for (int kills = 0; kills < 2; ++kills) Scenes::FindFirst<DoubleKill_Controller>()->EnemyDeath();
    level.OnWinLevel();
    Sound::TakePlayed();
    float winner = 0; // horizontal position on the screen, from 0 to 1
    const auto hasBegun = [&] {
        if (!level.CinematicStart) winner = Camera::Main()->WorldToScreen(level.Player()->Position()).x / float(Renderer::Width());
        return level.CinematicStart;
    };
    ASSERT_TRUE(play.RunUntil(hasBegun, 4));
    EXPECT_NEAR(winner, 0.5f, 0.1f) << "the winner is centered until the cut scene starts";
    for (const auto& sound : Sound::TakePlayed()) EXPECT_FALSE(sound.starts_with("event:/UI/shout")) << "the shout's text isn't visible any more";
    play.Run(3);
    for (IActor* actor : Fight::GetActors()) EXPECT_FALSE(actor->IsActive()) << int(actor->CurrentActorType());
}

/// Otherwise the level's looping sounds would be heard between the two cut scenes.
TEST(Cinematics, TheLevelStaysSilentDuringTheBossDefeat) {
    Play play("1_8");
    const auto skipsToGamePlay = [] {
        Pointers::Press("CinematicSkip_But");
        return Fight::IsGamePlay();
    };
    ASSERT_TRUE(play.RunUntil(skipsToGamePlay, 9));
    auto* puddle = PoolV2::Get<BasePoolElement>(Pool::Trap::poison);
    puddle->Object().SetActive(true);
    auto& level = *Level_Controller::Instance();
    level.OnWinLevel();
    ASSERT_TRUE(play.RunUntil([&] { return level.CinematicStart; }, 4));
    Sound::TakePlayed();
    for (auto* film : Scenes::FindAll<ILevelCinematic>())
        if (film->When() == ILevelCinematic::Moment::BossDefeat) film->Skip();
    play.Frames();
    for (auto* film : Scenes::FindAll<ILevelCinematic>())
        EXPECT_EQ(film->When(), ILevelCinematic::Moment::FreedCar) << "the first cut scene is over at once";
    const auto& results = Scenes::FindFirst<HUD_Facade>()->ResultsScreen();
    ASSERT_TRUE(RunThrough(
        play, 1, [&] { return results.IsShown(); }, 13));
    const auto heard = Sound::TakePlayed();
    EXPECT_EQ(std::ranges::find(heard, "event:/Objects/Traps/poison~"), heard.end());
}

TEST(Cinematics, NoWagonsRemainInTheTrainsDefeat) {
    Play play("2_12");
    const auto hasTrain = [] {
        Pointers::Press("CinematicSkip_But");
        return Fight::IsGamePlay() && !Scenes::FindAll<AlienWagon>().empty();
    };
    ASSERT_TRUE(play.RunUntil(hasTrain, 15));
    play.Run(2); // the next bomb is due soon
    const auto countBombs = [] { return Scenes::FindAll<Bomb>().size(); };
    const size_t bombs = countBombs();
    AbstractLevelController::AliensFactory->GetBoss()->Kill();
    play.Run(2);
    EXPECT_LE(countBombs(), bombs);
    ASSERT_TRUE(play.RunUntil([] { return Level_Controller::Instance()->CinematicStart; }, 6));
    EXPECT_TRUE(Scenes::FindAll<AlienWagon>().empty());
}

TEST(Cinematics, TheCocoonIsExplainedBeforeTheFirstLevel) {
    for (const std::string key : {"", "Return", "Escape"}) {
        SCOPED_TRACE(key);
        Play play("1_1");
        Progress::game().Tutorial_Cocoon_Cinematic_Compleate = false;
        Scenes::Load("1_1");
        for (const char* part : {"HUD_v1", "Level_System"}) Scenes::Load(part, LoadMode::Additive);
        play.Frames(2);
        const Place& light = Atmosphere::Current();
        ASSERT_TRUE(Level_Controller::Instance()->CinematicStart);
        EXPECT_FLOAT_EQ(light.shadowStrength, 0.5f);
        play.Run(0.5f);
        if (!key.empty()) {
            play.Key(key);
            play.Frames(2);
            EXPECT_FALSE(Level_Controller::Instance()->CinematicStart) << "the key skips the cut scene";
        }
        ASSERT_TRUE(RunThrough(play, Watched, Fight::IsGamePlay, key.empty() ? 15 : 6));
        EXPECT_TRUE(Progress::game().Tutorial_Cocoon_Cinematic_Compleate);
        EXPECT_FLOAT_EQ(light.shadowStrength, 1);
        EXPECT_FALSE(HasLetterbox());
    }
}

// A cut scene that names missing objects, or never ends, would leave the player waiting.
TEST(Cinematics, EveryCutSceneFindsItsObjectsAndEnds) {
    int films = 0;
    for (const std::string& path : SceneReader::FilesBelow("templates")) {
        if (!path.starts_with("cinematics/")) continue;
        SCOPED_TRACE(path);
        Play play;
        SceneObject& scene = play.MakeObject(path);
        auto* cinematic = scene.Get<Cinematic>();
        if (!cinematic) continue;
        ++films;
        if (auto* ofLevel = scene.Get<ILevelCinematic>()) ofLevel->SetLevel(1, 8);
        int ends = 0;
        cinematic->Init([&] { ++ends; });
        auto& animator = *scene.GetInChildren<Animator>();
        for (const auto& target : LookFile::Get(animator.Look()).targets)
            EXPECT_TRUE(target.object.empty() || animator.Object().Find(target.object)) << target.object;
        for (int left = 30 * 60; left > 0 && !ends; --left) {
            for (const auto* sound : Scenes::FindAll<SoundEmitter>()) EXPECT_TRUE(Sound::Exists(sound->Event())) << sound->Event();
            play.Frames();
        }
        EXPECT_EQ(ends, 1);
        SceneParameters::Instance().isShowRocketAfterLevelCinematicWithGator = false;
    }
    EXPECT_GE(films, 4);
}

TEST(Cinematics, ACutScenePlaysWhenOpenedByName) {
    for (const auto& film : CinemaConfig::Instance().cinematics) {
        SCOPED_TRACE(film.sceneName);
        Play play(film.sceneName);
        ASSERT_TRUE(play.RunUntil([] { return Camera::Main() != nullptr; }, 5)); // some levels are downloaded first
        const Vec3 before = Camera::Main()->GetTransform().Position();
        play.Run(1);
        EXPECT_NE(Camera::Main()->GetTransform().Position(), before);
    }
}

TEST(Cinematics, PortraitWindowsShowTheFullWidthOfCutScenes) {
    Play play("flat");
    auto& lens = SceneObject::Create("Lens").Add<Camera>();
    lens.Object().Add<FilmLens>();
    const auto tanOfHalf = [](float degrees) { return std::tan(degrees / 2 * DegToRad); };
    for (const float degrees : {40, 60}) { // the animator's field of view
        for (const auto& [width, height] : {std::pair{1600, 900}, {2100, 900}, {800, 600}, {500, 1000}}) {
            const Offscreen window(width, height);
            lens.SetFieldOfView(degrees);
            play.Frames(3); // the view must not widen again in each frame
            EXPECT_NEAR(tanOfHalf(lens.FieldOfView()) * std::min(lens.Aspect(), 16 / 9.0f), tanOfHalf(degrees) * 16 / 9, 0.01f)
                << degrees << " " << width;
        }
    }
}
