#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "game/actors/car_enemy.h"
#include "game/actors/car_player.h"
#include "game/contracts/game_states.h"
#include "game/contracts/missions.h"
#include "game/contracts/pool_keys.h"
#include "game/data/progress/profile.h"
#include "game/level/carried_objects.h"
#include "game/level/level_controller.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/shell/screens.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
/// A level after its countdown.
class StartedLevel : public Play {
public:
    explicit StartedLevel(const std::string& level) : Play(level) { CountDown(); }
    void Pause() {
        Key("Escape");
        Run(1);
        EXPECT_EQ(Time::Scale(), 0);
        EXPECT_FALSE(Fight::IsGamePlay());
        Key("Escape");
    }
};
}

TEST(Holds, SlowMotionThatIsFadingInContinuesAfterAPause) {
    StartedLevel play("1_1");
    bool isDone = false;
    GameFuncs::ChangeTimeScaleSmooth(0.4f, 0.01f, [&] { isDone = true; });
    play.Run(0.2f);
    const float before = Time::Scale();
    EXPECT_LT(before, 1);
    play.Pause();
    EXPECT_NEAR(Time::Scale(), before, 0.05f);
    play.Run(2);
    EXPECT_TRUE(isDone);
    EXPECT_FLOAT_EQ(Time::Scale(), 0.4f);
    EXPECT_FLOAT_EQ(Time::Step(), 0.008f);
    GameFuncs::ChangeTimeScale(1);
    EXPECT_EQ(Time::Scale(), 1);
}

TEST(Holds, AFlyingCanisterContinuesAfterAPause) {
    StartedLevel play("2_2");
    auto& level = *Level_Controller::Instance();
    Car_Player& player = *level.Player();
    const auto drive = [&](const Component& to) {
        player.SetPosition(to.GetTransform().Position() + Vec3{0, 0.2f, 0});
        play.Run(1);
    };
    drive(*Scenes::FindFirst<Canister>());
    const auto& friends = *Scenes::FindFirst<FriendCopter_ForMissionGas_HelpFriend>();
    player.SetPosition(friends.GetTransform().Position());
    ASSERT_TRUE(play.RunUntil([] { return Time::Scale() < 0.8f; }, 2));
    EXPECT_TRUE(Fight::IsFreezeTime());
    play.Pause();
    EXPECT_TRUE(Fight::IsFreezeTime());
    play.Run(5);
    EXPECT_EQ(level.Missions->GetMission(Missions_Level::Type::HelpFriend)->Counter, 1);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(Fight::IsGamePlay());
    EXPECT_FALSE(Fight::IsFreezeTime());
}

TEST(Holds, TheCameraDoesntShakeDuringAPause) {
    StartedLevel play("1_1");
    const Transform& camera = Camera::Main()->GetTransform();
    BoomsHandler::OnBoom({}, 5);
    play.Frames(3);
    play.Key("Escape");
    play.Run(0.3f);
    const Vec3 before = camera.Position();
    play.Frames(3);
    EXPECT_EQ(camera.Position(), before);
}

TEST(Holds, AKeyReleasedAfterChangingTheControlsStopsSteering) {
    StartedLevel play("1_1");
    const Car_Player& player = *Level_Controller::Instance()->Player();
    for (const int pads : {1, 0}) {
        Input::PressKey("Left");
        play.Run(0.2f);
        EXPECT_TRUE(player.IsPressedTurnLeft);
        play.Key("Escape");
        Progress::settings().TypeControll = pads;
        play.Key("Escape");
        Input::ReleaseKey("Left");
        play.Run(0.2f);
        EXPECT_FALSE(player.IsPressedTurnLeft) << pads;
    }
}

TEST(Holds, AKeyHeldThroughAPauseKeepsSteeringWithAnyControls) {
    StartedLevel play("1_1");
    for (const int pads : {0, 1, 2}) {
        Progress::settings().TypeControll = pads;
        play.Pause(); // closing the pause applies the new controls
        Input::PressKey("Left");
        play.Run(0.2f);
        play.Pause();
        play.Run(0.2f);
        EXPECT_TRUE(Level_Controller::Instance()->Player()->IsPressedTurnLeft) << pads;
        Input::ReleaseKey("Left");
        play.Run(0.2f);
    }
}

TEST(Holds, InvadersDrownEvenWhilePlayIsOnHold) {
    StartedLevel play("2_2");
    const Fight::Hold rest({.stopsPlay = true});
    const Car_Enemy* enemy = Fight::CreateEnemyByType(Pool::Enemy::enemy_01_01, {1.6f, 0.1f, 16}, {}); // into the water
    play.Run(1);
    EXPECT_TRUE(enemy->IsDeath());
}

TEST(Holds, AMatchCantBeResumedAfterItsEnd) {
    StartedLevel play("1_1");
    Game::currentGameScene = Game::Scenes::Arena; // where a match goes on behind the pause window
    Screens::Back();
    play.Run(0.5f);
    EXPECT_TRUE(Fight::IsGamePlay());
    EXPECT_EQ(Time::Scale(), 1);
    Level_Controller::Instance()->FailLevel();
    Screens::Back();
    EXPECT_FALSE(Fight::IsGamePlay());
}

/// `Fight::Hold` objects, which stop play or slow time, may start and end in any order.
TEST(Holds, OverlappingHoldsDontCancelEachOther) {
    StartedLevel play("1_1");
    auto first = std::make_unique<Fight::Hold>(Fight::Hold::What{.stopsPlay = true, .timeScale = 0.5f});
    auto second = std::make_unique<Fight::Hold>(Fight::Hold::What{.stopsPlay = true, .stopsClock = true, .timeScale = 0.2f});
    EXPECT_FLOAT_EQ(Time::Scale(), 0.2f);
    second.reset();
    EXPECT_FLOAT_EQ(Time::Scale(), 0.5f);
    EXPECT_FALSE(Fight::IsGamePlay());
    EXPECT_FALSE(Fight::IsFreezeTime());
    first->Set({.timeScale = 0.5f});
    EXPECT_TRUE(Fight::IsGamePlay());
    first.reset();
    EXPECT_EQ(Time::Scale(), 1);
}
