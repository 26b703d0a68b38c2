#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/render_list.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/bar_system.h"
#include "game/actors/turbo_bite.h"
#include "game/ai/drives.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/contracts/layers.h"
#include "game/data/config/game_constants.h"
#include "game/data/player_models.h"
#include "game/foundation/pool_v2.h"
#include "game/level/factories.h"
#include "game/level/spawn_points.h"
#include "game/level/test_level.h"
#include "game/shell/game.h"
#include "game/weapons/bomb.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <ranges>

namespace {
using DamageType = Contracts::Car::DamageType;

/// On-screen buttons that the test presses.
class Buttons : public Tracked, public virtual IControlsOwner {
public:
    Event<AbstractHUDController*>& onChengedControlls() override { return _changed; }
    AbstractHUDController* GetCurrentControls() const override { return const_cast<AbstractHUDController*>(&set); }
    AbstractHUDController set;

private:
    Event<AbstractHUDController*> _changed;
};

/// A level that starts when the test calls `BeginPlay`.
class Ground : public TestLevel {
public:
    using TestLevel::BeginPlay;
    FIELDS_OF(TestLevel)
};

/// A fight on flat ground between one player's car and the enemies that a test creates.
class Fight : public testing::Test {
protected:
    void SetUp() override {
        _play.emplace("flat");
        Scenes::FindObject("Ground")->SetTag(GameConstants::TagGround);
        SceneObject::Create("Mesh").Add<NavigationMesh>();
        SceneObject& level = SceneObject::Create("Test");
        level.SetActive(false);
        auto& ground = level.Add<Ground>();
        ground.place = "";
        level.SetActive(true);
        Game::OnStateChange(Game::GameState::Level);
        _play->Frames();
        ground.BeginPlay();
        player = &MakePlayer({0, 0.1f, 0}, Teams::Team_1);
        AbstractLevelController::AliensFactory->Init({}, player);
        player->SetDriveController(std::make_shared<DriveHUDController>(buttons));
        player->RunDrive();
    }

    Car_Player& MakePlayer(Vec3 position, Teams team) {
        auto* car = AbstractLevelController::PlayersFactory->Create(BaseCarData(0, 0), team);
        car->SetPosition(position);
        car->Init();
        car->SetOnGround(true);
        return *car;
    }
    Car_Enemy& MakeEnemy(Vec3 position, Pool::Enemy type = Pool::Enemy::enemy_01_02) {
        auto* enemy = AbstractLevelController::AliensFactory->CreateEnemyByType(type, position, Quat());
        enemy->SetTeam(Teams::Team_2);
        enemy->Init(false);
        return *enemy;
    }
    void Run(float seconds) { _play->Run(seconds); }
    Play& Screen() { return *_play; }

    Buttons buttons;
    Car_Player* player = nullptr;

private:
    std::optional<Play> _play;
};
}

TEST_F(Fight, OnScreenButtonsSteerAndReverseTheCar) {
    Run(1);
    EXPECT_NEAR(std::sqrt(player->CurrentSqrSpeed()), std::sqrt(player->MaxSpeed), 0.6f);
    const float before = player->GetTransform().EulerAngles().y;
    buttons.set.onPressTurnLeft(true);
    Screen().Steps(45);
    EXPECT_NEAR(std::remainder(player->GetTransform().EulerAngles().y - before, 360.0f), -90, 8);
    buttons.set.onPressTurnRight(true); // both buttons: brakes, then reverses
    float fastest = 0;
    Run(3);
    for (int i = 0; i < 60; ++i) {
        Screen().Steps();
        fastest = std::max(fastest, player->CurrentSqrSpeed());
    }
    EXPECT_LT(Dot(player->Rigidbody()->Velocity(), player->Forward()), -3);
    EXPECT_LT(fastest, 52);
}

TEST_F(Fight, BothButtonsAtOnceBrakeStraightAndReverse) {
    Run(1);
    const float before = player->GetTransform().EulerAngles().y;
    buttons.set.onPressTurnLeft(true);
    buttons.set.onPressTurnRight(true);
    Run(2);
    EXPECT_LT(Dot(player->Rigidbody()->Velocity(), player->Forward()), -3);
    EXPECT_NEAR(std::remainder(player->GetTransform().EulerAngles().y - before, 360.0f), 0, 5);
}

TEST_F(Fight, FrontWheelsTurnWhileSteering) {
    const Transform& wheel = player->Object().Find("wheel_front_r")->GetTransform();
    const auto wheelAngle = [&] { return SignedAngle(player->GetTransform().Right(), wheel.Right(), player->GetTransform().Up()); };
    Run(1);
    for (const auto& [button, degrees] : {std::pair(&buttons.set.onPressTurnRight, 30), {&buttons.set.onPressTurnLeft, -30}}) {
        (*button)(true);
        Run(0.5f);
        EXPECT_NEAR(wheelAngle(), degrees, 5);
        (*button)(false);
        Run(0.5f);
        EXPECT_NEAR(wheelAngle(), 0, 5);
    }
}

TEST_F(Fight, ATurboSwitchStaysOnUntilTheNextPress) {
    player->hasTurboSwitch = true;
    Run(0.3f);
    const auto turboSpent = [&](float seconds) {
        const float before = player->CurrentTurbo();
        buttons.set.onPressUseTurbo(true);
        buttons.set.onPressUseTurbo(false);
        Run(seconds);
        return before - player->CurrentTurbo();
    };
    EXPECT_GT(turboSpent(1), 40) << "more than one burst";
    turboSpent(0.5f); // switches the turbo off, and waits until the last burst has ended
    const float left = player->CurrentTurbo();
    Run(1);
    EXPECT_EQ(player->CurrentTurbo(), left);
}

TEST_F(Fight, ACarCanSteerOutOfACorner) {
    for (const float yaw : {-45.0f, 45.0f}) {
        SceneObject& wall = SceneObject::Create("Wall");
        wall.SetLayer(Layers::Object);
        wall.GetTransform().SetPose({Vec3{0, 1, 10} + Quat::Euler(0, yaw, 0) * Vec3{0, 0, 0.5f}, Quat::Euler(0, yaw, 0)});
        wall.Add<BoxCollider>().SetSize({60, 2, 1});
    }
    for (const float yaw : {-30.0f, -12.0f, 12.0f, 30.0f})
        for (auto* button : {&buttons.set.onPressTurnLeft, &buttons.set.onPressTurnRight}) {
            const Quat turn = Quat::Euler(0, yaw, 0);
            player->GetTransform().SetPose({Vec3{0, 0, 7} - turn * Vec3{0, 0, 6}, turn});
            player->Rigidbody()->SetVelocity({});
            Run(2);
            EXPECT_LT(player->Forward().y, 0.1f) << "the car doesn't climb the wall";
            const Vec3 corner = player->Position();
            (*button)(true);
            EXPECT_TRUE(Screen().RunUntil([&] { return Distance(player->Position(), corner) > 1.5f; }, 2)) << yaw;
            (*button)(false);
        }
}

TEST_F(Fight, ACarGlancesOffAStone) {
    SceneObject& stone = SceneObject::Create("Stone");
    stone.SetLayer(Layers::Object);
    stone.GetTransform().SetPosition({0, 0, 8});
    stone.Add<CapsuleCollider>().SetSize(0.5f, 7);
    for (const bool hasTurbo : {false, true})
        for (const float offset : {-0.4f, -0.1f, 0.0f, 0.25f}) {
            player->GetTransform().SetPose({{offset, 0, 0}, Quat()});
            player->Rigidbody()->SetVelocity({});
            player->Rigidbody()->SetAngularVelocity({});
            Run(0.3f);
            if (hasTurbo) buttons.set.onPressUseTurbo(true);
            EXPECT_TRUE(Screen().RunUntil([&] { return player->Position().z > 8; }, 2)) << offset << " " << hasTurbo;
        }
}

TEST_F(Fight, ACarStaysUprightBetweenAStoneAndAWall) {
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(Layers::Object);
    wall.GetTransform().SetPosition({1.05f, 1, 0});
    wall.Add<BoxCollider>().SetSize({1, 4, 60});
    SceneObject& stone = SceneObject::Create("Stone");
    stone.SetLayer(Layers::Object);
    stone.Add<CapsuleCollider>().SetSize(0.5f, 7);
    for (const float offset : {-0.7f, -0.5f, -0.3f}) {
        stone.GetTransform().SetPosition({offset, 0, 8});
        player->GetTransform().SetPose({{0, 0, 0}, Quat()});
        player->Rigidbody()->SetVelocity({});
        player->Rigidbody()->SetAngularVelocity({});
        EXPECT_FALSE(Screen().RunUntil([&] { return player->GetTransform().Up().y < 0.9f; }, 3)) << offset;
    }
}

TEST_F(Fight, ACarDoesntRollOverToSqueezeBetweenAStoneAndASlantingWall) {
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(Layers::Object);
    wall.GetTransform().SetPose({{0, 1, 8}, Quat::Euler(0, -30, 0)});
    wall.Add<BoxCollider>().SetSize({1, 4, 60});
    SceneObject& stone = SceneObject::Create("Stone");
    stone.SetLayer(Layers::Object);
    stone.Add<CapsuleCollider>().SetSize(0.5f, 7);
    for (const float gap : {0.7f, 0.8f, 0.9f}) { // the car is 1 unit wide and 0.6 high
        stone.GetTransform().SetPosition(Vec3{0, 0, 8} + Quat::Euler(0, -30, 0) * Vec3{-1 - gap, 0, 0});
        for (const float x : {-1.6f, -1.3f, -1.0f}) {
            player->GetTransform().SetPose({{x, 0, 4}, Quat()});
            player->Rigidbody()->SetVelocity({});
            player->Rigidbody()->SetAngularVelocity({});
            EXPECT_FALSE(Screen().RunUntil([&] { return player->GetTransform().Up().y < 0.8f; }, 4)) << gap << " " << x;
        }
    }
}

TEST_F(Fight, ACarKeepsMostOfItsSpeedInAJumpUnlessItIsThrown) {
    SceneObject& ramp = SceneObject::Create("Ramp");
    ramp.SetLayer(Layers::Ground);
    ramp.SetTag(GameConstants::TagGround);
    ramp.GetTransform().SetPose({{0, -0.12f, 14}, Quat::Euler(-15, 0, 0)});
    ramp.Add<BoxCollider>().SetSize({4, 1.5f, 4.6f});
    Body& body = *player->Rigidbody();
    /// Returns the fraction of its speed that the car still has when it lands.
    const auto fly = [&] {
        EXPECT_TRUE(Screen().RunUntil([&] { return player->Position().z > 14 && !player->OnGround(); }, 3));
        const float start = body.Velocity().Flat().Length();
        float end = 0;
        for (int steps = 0; steps < 100 && !player->OnGround(); ++steps) {
            end = body.Velocity().Flat().Length();
            Screen().Steps();
        }
        return end / start;
    };
    for (const bool hasTurbo : {false, true}) {
        player->GetTransform().SetPose({{0, 0, 2}, Quat()});
        body.SetVelocity({0, 0, 10});
        Run(0.7f);
        if (hasTurbo) buttons.set.onPressUseTurbo(true);
        EXPECT_GT(fly(), 0.55f) << hasTurbo;
    }
    player->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    player->GetTransform().SetPose({{0, 0.8f, 14.5f}, Quat::Euler(-15, 0, 0)});
    body.SetVelocity({});
    Run(0.2f);
    body.SetVelocity({0, 6, 8});
    EXPECT_LT(fly(), 0.3f);
}

TEST_F(Fight, AnOverturnedCarRightsItself) {
    player->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    for (const Vec3 turn : {Vec3{0, 0, 180}, {0, 0, 90}, {0, 0, -90}, {-90, 0, 0}}) {
        player->SetPosition({0, 1.2f, 0});
        player->SetRotation(Quat::Euler(turn));
        Run(3.5f);
        EXPECT_GT(player->GetTransform().Up().y, 0.9f) << turn.x << " " << turn.z;
    }
}

TEST_F(Fight, AKnockedOverCarRightsItselfAsSoonAsAllowed) {
    player->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    player->SetPosition({0, 1.2f, 0});
    player->SetRotation(Quat::Euler({0, 0, 180}));
    player->LoseBalance(3.5f, 2.5f);
    Run(1.5f);
    player->LoseBalance(3.5f, 2.5f); // a second call doesn't extend the time
    EXPECT_TRUE(Screen().RunUntil([&] { return player->GetTransform().Up().y > 0.9f; }, 1.4f));
}

TEST_F(Fight, AHunterDrivesAroundAWallAndBites) {
    player->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(Layers::Object);
    wall.GetTransform().SetPosition({0, 1, 10});
    wall.Add<BoxCollider>().SetSize({14, 2, 1});
    Screen().Frames();
    Navigation::BakeScene(1u << Layers::Ground, 1u << Layers::Object);
    ASSERT_TRUE(Navigation::IsReady());
    MakeEnemy({0, 0.1f, 18}).Init(false);
    EXPECT_TRUE(Screen().RunUntil([&] { return player->Car::CurrentHP() < player->MaxHP() - 1; }, 20));
}

TEST_F(Fight, AHunterDoesntCircleEndlesslyAfterItsPrey) {
    buttons.set.onPressTurnLeft(true);
    auto& enemy = MakeEnemy({0, 0.1f, 9}, Pool::Enemy::enemy_01_01);
    float turned = 0, longest = 0, last = enemy.GetTransform().EulerAngles().y;
    for (int i = 0; i < 1000; ++i) {
        Screen().Steps();
        const float yaw = enemy.GetTransform().EulerAngles().y, turn = std::remainder(yaw - std::exchange(last, yaw), 360.0f);
        turned = std::abs(turn) < 0.2f ? 0 : turned + turn;
        longest = std::max(longest, std::abs(turned));
    }
    EXPECT_LT(longest, 300);
}

TEST_F(Fight, TurboJawsNeverJumpInSize) {
    const Transform& jaw = player->Object().Find("JawTop_Transform")->GetTransform();
    float before = 0, largest = 0;
    const auto watch = [&](int frames) {
        for (; frames > 0; --frames) {
            Screen().Steps();
            const float size = jaw.Object().IsActive() ? jaw.LocalScale().x : 0;
            EXPECT_LT(std::abs(std::exchange(before, size) - size), 0.15f);
            largest = std::max(largest, size);
        }
    };
    player->TurboBite->Show();
    watch(20); // closed long before they are fully open
    player->TurboBite->Hide();
    watch(60);
    EXPECT_GT(largest, 0.3f);
    EXPECT_EQ(before, 0);
}

TEST_F(Fight, TurboJawsBlastAllNearbyEnemies) {
    player->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    Car_Enemy* enemies[] = {&MakeEnemy({0, 0.1f, 5}, Pool::Enemy::enemy_03_03), &MakeEnemy({3, 0.1f, 8}, Pool::Enemy::enemy_03_03),
                            &MakeEnemy({0, 0.1f, 30}, Pool::Enemy::enemy_03_03)};
    for (Car_Enemy* enemy : enemies) enemy->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    std::vector<EquipmentType> credits;
    ::Fight::onKill().Add(*player, [&](const ::Fight::Kill& kill) {
        if (kill.hit.weapon.owner == player) credits.push_back(kill.hit.weapon.type);
    });
    Run(0.3f);
    const float far = enemies[2]->Car::CurrentHP();
    buttons.set.onPressUseTurbo(true);
    ASSERT_TRUE(player->TryUseTurbo());
    EXPECT_TRUE(Screen().RunUntil([&] { return enemies[0]->Car::CurrentHP() < enemies[0]->MaxHP(); }, 3));
    Run(1);
    EXPECT_LT(enemies[0]->Car::CurrentHP(), enemies[1]->Car::CurrentHP()) << "the nearer enemy takes more damage";
    EXPECT_LT(enemies[1]->Car::CurrentHP(), enemies[1]->MaxHP());
    EXPECT_FLOAT_EQ(enemies[2]->Car::CurrentHP(), far);
    for (const auto by : credits) EXPECT_EQ(by, EquipmentType::None);
    EXPECT_FALSE(enemies[2]->IsDecelerating());
}

TEST_F(Fight, AShockOrDeathEndsTheTurbo) {
    const SceneObject* flames = player->Object().Find("TurboEffects");
    const auto isExtinguished = [&] { return !flames->IsActive(); };
    for (const bool dies : {false, true}) {
        Run(0.3f);
        ASSERT_TRUE(player->TryUseTurbo());
        Run(0.1f);
        EXPECT_FALSE(isExtinguished());
        dies ? player->Kill() : player->Shock(0.5f, 0);
        EXPECT_TRUE(Screen().RunUntil(isExtinguished, 0.05f));
        Run(0.5f);
    }
}

TEST_F(Fight, BombDamageFallsWithDistanceAndSparesTheOwnTeam) {
    auto& near = MakeEnemy({0, 0.1f, 2}, Pool::Enemy::enemy_03_03);
    auto& far = MakeEnemy({0, 0.1f, 4.5f}, Pool::Enemy::enemy_03_03);
    for (Car_Enemy* enemy : {&near, &far}) enemy->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    Screen().Steps();
    auto* bomb = PoolV2::Get<Bomb>(Pool::Bomb::cherry_bomb1);
    ASSERT_TRUE(bomb);
    bomb->GetTransform().SetPosition({0, 0.3f, 0});
    bomb->Object().SetActive(true);
    bomb->SetDmgPlayer(true);
    bomb->Init(Teams::Team_1, player);
    int blasts = 0;
    bomb->onBoom.Add(*player, [&] { ++blasts; });
    bomb->Dmg = 60;
    bomb->RadiusCheck = 5;
    bomb->LifeTime = 0.5f;
    bomb->StartDelayToBoom();
    bomb->Boom(true);
    Run(1); // longer than the fuse, which must not cause a second blast
    EXPECT_EQ(blasts, 1);
    EXPECT_FALSE(bomb->IsUsing());
    EXPECT_FLOAT_EQ(player->Car::CurrentHP(), player->MaxHP());
    EXPECT_LT(near.Car::CurrentHP(), far.Car::CurrentHP());
    EXPECT_LT(far.Car::CurrentHP(), far.MaxHP());
}

TEST_F(Fight, AReusedEnemyIsFullyReset) {
    auto& enemy = MakeEnemy({0, 0.1f, 12});
    const float speed = enemy.SpeedAcseleration;
    enemy.DoDeceleration(50);
    enemy.Rigidbody()->SetKinematic(true); // as if held by a trap
    enemy.TakeDamage(player, DamageType::Bomb, 5000);
    EXPECT_TRUE(enemy.IsDeath());
    Run(4);
    EXPECT_FALSE(enemy.IsUsing());
    auto& again = MakeEnemy({0, 0.1f, 12});
    EXPECT_EQ(&again, &enemy);
    EXPECT_FALSE(again.IsDeath());
    EXPECT_FLOAT_EQ(again.Car::CurrentHP(), again.MaxHP());
    EXPECT_FALSE(again.IsDecelerating());
    EXPECT_FALSE(again.Rigidbody()->IsKinematic());
    Run(0.2f);
    EXPECT_FLOAT_EQ(again.SpeedAcseleration, speed);
}

TEST_F(Fight, DamageDependsOnAttackerAndVictim) {
    Car_Enemy& enemy = MakeEnemy({0, 0.1f, 20});
    Car_Enemy& minion = MakeEnemy({4, 0.1f, 20}, Pool::Enemy::enemy_01_01_minion);
    Car_Enemy& boss = MakeEnemy({-6, 0.1f, 20}, Pool::Enemy::Car_Enemy_Boss_01);
    auto& civil = *Templates::Make("cars/civil_1")->Get<Car_Civil>();
    AbstractLevelController::CivilFactory->InitCivils({&civil});
    struct Case {
        Car *attacker, *victim;
        float amount, expected;
    };
    for (const Case& each :
         {Case{player, &enemy, 5, 5}, Case{&enemy, player, 5, 5}, Case{&enemy, &civil, 5, enemy.EatDmgCivilPerFrame}, Case{&enemy, &minion, 5, 0},
          Case{&enemy, &boss, 5, 0}, Case{&minion, &boss, 5, 0}, Case{&boss, &minion, 5, 0}, Case{player, &boss, 5, 5}}) {
        const float before = each.victim->Car::CurrentHP();
        each.victim->TakeDamage(each.attacker, DamageType::Bullet, each.amount);
        EXPECT_NEAR(before - each.victim->Car::CurrentHP(), each.expected, 0.001f) << each.attacker->Name() << " against " << each.victim->Name();
    }
    const ::Fight::Hold rest({.stopsPlay = true});
    const float before = enemy.Car::CurrentHP();
    enemy.TakeDamage(player, DamageType::Bullet, 5);
    EXPECT_FLOAT_EQ(enemy.Car::CurrentHP(), before) << "no damage while the game is on hold";
}

TEST_F(Fight, ACarStaysProtectedUntilTheLastProtectionEnds) {
    Car_Enemy& enemy = MakeEnemy({0, 0.1f, 20});
    std::vector<DamageType> kills;
    ::Fight::onKill().Add(enemy, [&](const ::Fight::Kill& kill) {
        if (&kill.victim == &enemy) kills.push_back(kill.hit.type);
    });
    auto one = enemy.Protect(), other = enemy.Protect();
    for (auto* protection : {&one, &other}) {
        enemy.TakeDamage(player, DamageType::Bullet, 5000);
        EXPECT_FALSE(enemy.IsDeath());
        protection->reset();
    }
    for (const auto type : {DamageType::Bomb, DamageType::Bullet}) enemy.TakeDamage(player, type, 5000);
    EXPECT_EQ(kills, std::vector{DamageType::Bomb}) << "the kill is reported only once";
}

TEST_F(Fight, TreadsStandStillWhenTheirCarDoes) {
    auto& tank = Screen().Make<Car_Player>("cars/tankominator", {10, 0.1f, 0});
    tank.SetTeam(Teams::Team_1);
    tank.Init();
    const Transform& tread = tank.Object().Find("tread_l")->GetTransform();
    const auto runs = [&] {
        const Vec3 before = tread.LocalPosition();
        Screen().Frames();
        return Distance(before, tread.LocalPosition()) > 0.001f;
    };
    Run(1);
    EXPECT_TRUE(runs());
    tank.SetEndGame();
    Run(0.1f);
    EXPECT_FALSE(runs());
}

TEST_F(Fight, StandingCarsMakeNoSkidSound) {
    const auto& skid = *player->Object().Find("Drift")->Get<SoundEmitter>();
    Run(1);
    player->KillCompletely(); // at full speed
    Run(0.5f);
    EXPECT_EQ(skid.Parameter("is_ON"), 0);
    player->Revive();
    Run(1);
    player->SetEndGame();
    Run(3); // coasts to a stop
    EXPECT_EQ(skid.Parameter("is_ON"), 0);
}

TEST_F(Fight, TireMarksEndAtTheEdgeOfAPlatform) {
    auto& platform = Screen().Add<BoxCollider>("platform", {10, 0.5f, 0});
    platform.SetSize({8, 1, 8});
    platform.Object().SetLayer(Layers::Ground);
    platform.Object().SetTag(GameConstants::TagGround);
    player->GetTransform().SetPose({{7, 1.1f, 0}, {}});
    Run(0.1f);
    player->Rigidbody()->SetVelocity({16, 0, 0}); // sideways
    bool hasMarks = false;
    float hanging = 0; // distance from the platform to the end of the marks in the air beside it
    for (int frame = 0; frame < 90; ++frame) {
        Screen().Frames();
        Renderer::Prepare(*Camera::Main());
        for (const Vec3& point : RenderList::Get().Ribbons() | std::views::transform(&RibbonVertex::position)) {
            hasMarks |= point.y > 1;
            if (point.y > 0.2f) hanging = std::max({hanging, std::abs(point.x - 10) - 4, std::abs(point.z) - 4});
        }
    }
    EXPECT_TRUE(hasMarks);
    EXPECT_LT(hanging, 0.2f);
}

TEST_F(Fight, ANewCarHasAFullHealthBar) {
    auto& car = Screen().Make<Car_Player>("cars/gator", {10, 0.1f, 0});
    car.HP_StartPoints = 165;
    car.Init();
    Screen().Frames();
    const auto& bar = *car.Object().Find("bar")->Get<BarSystem>();
    Renderer::Prepare(*Camera::Main());
    float health = 0; // width of the bar as drawn
    for (const MarkInstance& mark : RenderList::Get().Marks())
        if (mark.color[0] == bar.color.r && mark.color[1] == bar.color.g && mark.color[2] == bar.color.b)
            health = 2 * Vec3{mark.right[0], mark.right[1], mark.right[2]}.Length();
    EXPECT_FLOAT_EQ(health, bar.width);
}

TEST_F(Fight, BarsMakeRoomForThePlayers) {
    Camera::Main()->SetSubject(&player->GetTransform());
    auto& rival = Screen().Make<Car_Player>("cars/gator", player->Position() + Vec3{0.5f, 0, 0});
    rival.Init();
    rival.SetOpponent();
    Screen().Frames(60);
    const auto heightOf = [](const Car_Player& car) { // of its bar, above the car, as seen by the camera
        Renderer::Prepare(*Camera::Main());
        const Color color = car.Object().Find("bar")->Get<BarSystem>()->color;
        for (const MarkInstance& mark : RenderList::Get().Marks())
            if (mark.color[0] == color.r && mark.color[1] == color.g && mark.color[2] == color.b)
                return Dot(Vec3{mark.center[0], mark.center[1], mark.center[2]} - car.Position(), Camera::Main()->GetTransform().Up());
        return 0.0f;
    };
    EXPECT_NEAR(heightOf(*player), BarSystem().lift, 0.01f);
    EXPECT_GT(heightOf(rival), BarSystem().lift + 0.3f);
}
