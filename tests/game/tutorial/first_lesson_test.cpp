#include "engine/core/random.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/scene/scene_reader.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "game/contracts/layers.h"
#include "game/contracts/pool_keys.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/hud/hud_facade.h"
#include "game/level/arrow_to_target.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/shell/game.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

namespace {
/// Simulates a beginner: reacts four times a second, steers toward the nearest invader, backs up when stuck, and presses what the
/// tutorial asks for. Never uses bomb or turbo unasked.
class Beginner {
public:
    ~Beginner() { Hold({}); }

    void Play(const Car_Player& car) {
        if (_frame++ % 15 > 0) return;
        if (Time::Scale() < 0.1f) return Hold({_held.contains("Space") ? "X" : "Space"});
        _standing = car.Rigidbody()->Velocity().Length() < 1 ? _standing + 1 : 0;
        if (_standing > 5) _backing = 5, _standing = 0;
        if (_backing > 0) {
            if (--_backing == 0) _aside = 8, _goesLeft = !_goesLeft;
            return Hold({"Down"});
        }
        if (_aside > 0) return --_aside < 5 ? Hold({}) : Hold({_goesLeft ? "Left" : "Right"}); // steers around the obstacle
        const Car* prey = nullptr;
        for (IActor* actor : Fight::GetActors())
            if (auto* enemy = dynamic_cast<Car_Enemy*>(actor); enemy && !enemy->IsDeath())
                if (!prey || Distance(enemy->Position(), car.Position()) < Distance(prey->Position(), car.Position())) prey = enemy;
        if (!prey) return Hold({});
        const Vec3 offset = prey->Position() - car.Position(), forward = car.Forward();
        const float angle = std::atan2(forward.z * offset.x - forward.x * offset.z, Dot(forward, offset)) * RadToDeg;
        Hold(angle > 15 ? std::set<std::string>{"Right"} : angle < -15 ? std::set<std::string>{"Left"} : std::set<std::string>{});
    }

private:
    void Hold(const std::set<std::string>& keys) {
        for (const auto& key : _held)
            if (!keys.contains(key)) Input::ReleaseKey(key);
        for (const auto& key : keys)
            if (!_held.contains(key)) Input::PressKey(key);
        _held = keys;
    }
    std::set<std::string> _held;
    int _frame = 0, _standing = 0, _backing = 0, _aside = 0;
    bool _goesLeft = false;
};

class FirstLesson : public testing::Test {
protected:
    void PressThePads() {
        _play.Key("Down"); // presses both steering buttons, which must complete only one step
        _play.Press("LearnBomb");
        _play.Press("LearnTurbo");
    }
    /// Completes the steps of the lesson and waits for the countdown.
    void Begin() {
        ASSERT_TRUE(_play.RunUntil([] { return Scenes::FindObject("LearnLeft"); }, 2));
        PressThePads();
        ASSERT_TRUE(_play.RunUntil(Fight::IsGamePlay, 5));
    }
    static Level_Controller& Level() { return *Level_Controller::Instance(); }
    bool ComesTo(const char* scene) {
        return _play.RunUntil([&] { return Scenes::Active().Name() == scene; }, 10);
    }
    /// Creates an enemy ahead of the car, or behind it if the distance is negative.
    void PutEnemy(float distance) {
        const Car_Player& car = *Level().Player();
        AbstractLevelController::AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_00_01, car.Position() + car.Forward() * distance,
                                                                  car.GetTransform().Rotation());
    }
    Play _play{"0_0"};
};
}

TEST_F(FirstLesson, ABeginnerWinsWithinAMinute) {
    for (const unsigned seed : {1u, 2u, 3u}) {
        SCOPED_TRACE(seed);
        _play.Open("0_0");
        Begin();
        Random::Seed(seed);
        const int rubies = Progress::game().Currency;
        Beginner beginner;
        int frames = 0;
        bool isGuided = false;
        for (; frames < 60 * 60 && !Fight::IsOver(); ++frames) {
            beginner.Play(*Level().Player());
            _play.Frames();
            isGuided |= ArrowToTarget::Instance()->Arrow().CurState == ArrowSmoothShowHide::State::Showed;
        }
        ASSERT_TRUE(Fight::IsOver());
        EXPECT_TRUE(isGuided) << "the arrow should point to invaders that are out of sight";
        RecordProperty("seconds_" + std::to_string(seed), frames / 60);
        EXPECT_TRUE(Progress::game().Tutorial_StartLevel_Compleate);
        _play.Run(4);
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_EQ(Progress::game().Currency, rubies) << "otherwise the lesson could be repeated for rubies";
    }
    _play.Press("TryAgain");
    ASSERT_TRUE(_play.RunUntil([] { return Scenes::FindObject("LearnLeft"); }, 10)) << "the lesson starts again";
}

TEST_F(FirstLesson, TimeStopsUntilTheRequestedButtonIsPressedEvenAfterAPause) {
    for (const int frames : {1, 10, 60}) {
        SCOPED_TRACE(frames);
        _play.Open("0_0");
        Begin();
        int bombs = 0;
        Level().Player()->BombSystem()->onSpawnBomb.AddForever([&](Bomb&) { ++bombs; });
        _play.Key("Space");
        PutEnemy(-5);
        ASSERT_TRUE(_play.RunUntil([] { return Time::Scale() < 1; }, 1));
        _play.Frames(frames);
        _play.Press("PauseButton", 0.7f);
        _play.Press("Resume", 0.7f);
        EXPECT_EQ(Time::Scale(), 0);
        _play.Key("X");
        EXPECT_EQ(Time::Scale(), 0) << "the turbo isn't what was asked for";
        _play.Key("Space");
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_EQ(bombs, 2) << "a second bomb although the first was just dropped";
        PutEnemy(-5);
        _play.Run(0.5f);
        EXPECT_EQ(Time::Scale(), 1) << "time stops only once";
        PutEnemy(7);
        ASSERT_TRUE(_play.RunUntil([] { return Time::Scale() == 0; }, 1));
        _play.Key("X");
        EXPECT_EQ(Time::Scale(), 1);
    }
}

TEST_F(FirstLesson, SteeringWithTheMouseDoesntEndTheStopOfTime) {
    Begin();
    PutEnemy(-5);
    ASSERT_TRUE(_play.RunUntil([] { return Time::Scale() < 1; }, 1));
    Input::TouchDown({1, 540}, 0);
    _play.Frames(60);
    EXPECT_EQ(Time::Scale(), 0);
    _play.Key("Space");
    EXPECT_EQ(Time::Scale(), 1);
    Input::TouchUp(0);
}

TEST_F(FirstLesson, AnyWayToSteerMovesTheCarAndLeadsToTheNextStep) {
    const auto hold = [this](const char* pad) { Input::TouchDown(_play.Find<Widget>(pad).Center() * Canvas::Scale(), Input::FirstFinger); };
    const auto tap = [this](int finger) {
        Input::TouchDown({960, 20}, finger);
        _play.Frames(2);
        Input::TouchUp(finger);
    };
    const std::pair<const char*, std::function<void()>> inputs[] = {{"held mouse",
                                                                     [] {
                                                                         Input::TouchDown({960, 20});
                                                                     }},
                                                                    {"click", [=] { tap(0); }},
                                                                    {"key", [] { Input::PressKey("Left"); }},
                                                                    {"key back", [] { Input::PressKey("Down"); }},
                                                                    {"finger", [=] {
                                                                         tap(Input::FirstFinger);
                                                                         hold("PadRight");
                                                                     }}};
    for (const auto& [input, tries] : inputs) {
        SCOPED_TRACE(input);
        _play.Open("0_0");
        ASSERT_TRUE(_play.RunUntil([] { return Scenes::FindObject("LearnLeft"); }, 2));
        tries();
        const Transform& car = Scenes::FindObject("Beetle")->GetTransform();
        const Vec3 from = car.Position();
        const auto isBehind = [&] {
            const Vec3 ahead = Camera::Main()->GetTransform().Forward();
            return Dot(car.Forward(), ahead) < 0 || Dot(car.Position() - from, ahead) < -1;
        };
        EXPECT_TRUE(_play.RunUntil(isBehind, 1.2f));
        EXPECT_TRUE(_play.RunUntil([] { return Scenes::FindObject("LearnBomb"); }, 2));
        for (const char* key : {"Left", "Down"}) Input::ReleaseKey(key);
        for (const int finger : {0, Input::FirstFinger}) Input::TouchUp(finger);
    }
}

TEST_F(FirstLesson, SteeringDoesntEndTheStepAboutBombs) {
    ASSERT_TRUE(_play.RunUntil([] { return Scenes::FindObject("LearnLeft"); }, 2));
    _play.Run(1);
    Input::PressKey("Left");
    _play.Run(0.5f);
    Input::ReleaseKey("Left");
    Input::PressKey("Right");
    _play.Run(0.5f);
    Input::ReleaseKey("Right");
    _play.Run(1);
    EXPECT_TRUE(Scenes::FindObject("LearnBomb"));
    EXPECT_FALSE(Scenes::FindObject("LearnTurbo"));
}

TEST_F(FirstLesson, DemonstratesTheControlsWithThePlayersCar) {
    ASSERT_TRUE(_play.RunUntil([] { return Scenes::FindObject("LearnLeft"); }, 2));
    const SceneObject* car = Scenes::FindObject("BeetleArt");
    ASSERT_TRUE(car);
    EXPECT_TRUE(car->GetInChildren<Model>());
}

TEST_F(FirstLesson, AStuckPlayerIsToldHowToBackUp) {
    Begin();
    const Transform& car = Level().Player()->GetTransform();
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(Layers::Object);
    wall.GetTransform().SetPose({car.Position() + car.Forward() * 5, car.Rotation()});
    wall.Add<BoxCollider>().SetSize({12, 4, 1});
    const auto isHintShown = [this] {
        if (Time::Scale() == 0) _play.Key("Space"), _play.Key("X"); // an enemy came near, which stops time
        return Scenes::FindObject("BackUp") != nullptr;
    };
    ASSERT_TRUE(_play.RunUntil(isHintShown, 15)) << "the car should be stuck at a wall";
    _play.Key("Down", 1);
    EXPECT_FALSE(isHintShown());
}

TEST_F(FirstLesson, CanBeSkippedButContinuesIfThePlayerDoesntAnswer) {
    ASSERT_TRUE(_play.RunUntil([] { return Scenes::FindObject("Skip"); }, 2));
    _play.Press("Skip", 9);
    EXPECT_EQ(_play.Find<Text>("Seconds").GetText(), "(1)");
    _play.Run(2);
    PressThePads(); // the skip dialog has closed by itself, so the buttons work again
    _play.Open("0_0");
    ASSERT_TRUE(_play.RunUntil([] { return Scenes::FindObject("Skip"); }, 2));
    _play.Press("Skip", 0.4f);
    _play.Press("SkipIt");
    ASSERT_TRUE(ComesTo("map_v3"));
    EXPECT_TRUE(Progress::game().isSkippedTutorial);
    EXPECT_TRUE(Progress::game().Tutorial_StartLevel_Compleate);
    EXPECT_TRUE(Progress::tutorial().IsCompleted()) << "no more lessons follow";
}

TEST_F(FirstLesson, TheControlsAreChosenOnlyOnce) {
    Progress::tutorial().IsViewedControlTypes = false;
    Input::TouchDown({1, 1}, Input::FirstFinger); // the choice of controls is only offered to players who use touch
    Input::TouchUp(Input::FirstFinger);
    Game::LoadLevel(1, 3, Game::Scenes::Level);
    const auto isAsked = [] { return Scenes::FindObject("ChosenControls", Scenes::Which::All); };
    ASSERT_TRUE(_play.RunUntil(isAsked, 10));
    _play.Run(2);
    EXPECT_FALSE(Fight::IsGamePlay());
    _play.Press("Split");
    _play.Press("ChosenControls");
    _play.CountDown();
    EXPECT_EQ(Progress::settings().TypeControll, 0);
    Game::LoadLevel(1, 3, Game::Scenes::Level);
    ASSERT_TRUE(_play.RunUntil([] { return !Fight::IsGamePlay(); }, 5));
    EXPECT_TRUE(_play.RunUntil(Fight::IsGamePlay, 15)) << "not asked again";

    Progress::tutorial().IsViewedControlTypes = false;
    _play.Press("PauseButton", 0.5f);
    _play.Press("ToSettings", 0.5f);
    _play.Press("Right");
    EXPECT_TRUE(Progress::tutorial().IsViewedControlTypes) << "a choice in the settings counts as well";
}
