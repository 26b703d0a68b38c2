#include "engine/core/files.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/marks.h"
#include "engine/render/model.h"
#include "engine/scene/scene_reader.h"
#include "engine/sound/sound.h"
#include "game/actors/car_boss_chafer.h"
#include "game/actors/car_scrap.h"
#include "game/actors/car_triggers.h"
#include "game/actors/enemy_kinds.h"
#include "game/ai/car_train_drive_handler.h"
#include "game/contracts/items.h"
#include "game/contracts/layers.h"
#include "game/data/config/game_constants.h"
#include "game/level/traps/damage_zones.h"
#include "game/weapons/bomb.h"
#include "game/weapons/bomb_catapult.h"
#include "game/weapons/bullet.h"
#include "game/weapons/gun_rotate_platform.h"
#include "game/weapons/hits.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

#include <array>
#include <optional>
#include <set>

TEST(Enemies, TheAlternatorShocksAndDrivesAroundWhileReloading) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    auto& enemy = brawl.PutEnemy<CarAlternator>("enemies/Car_Enemy_Alternator", {0, 0, 14}, 180);
    const SceneObject& charge = *enemy.Object().Find("charge");
    brawl.Run(0.1f);
    EXPECT_TRUE(charge.IsActive());
    EXPECT_TRUE(brawl.RunUntil([&] { return player.IsShocked(); }));
    brawl.Run(2.2f);
    EXPECT_FALSE(player.IsShocked());
    EXPECT_FALSE(charge.IsActive()) << "the player can see that the enemy has to reload";
    float farthest = 0;
    for (int i = 0; i < 10; ++i) {
        brawl.Run(0.15f);
        farthest = std::max(farthest, Distance(enemy.Position(), player.Position()));
    }
    EXPECT_GT(farthest, 5); // the enemy drives around while its shocker reloads
    EXPECT_TRUE(brawl.RunUntil([&] { return player.IsShocked(); }, 20));
}

TEST(Enemies, AnAlternatorThatFirstAppearedDuringAHoldShocksInTheNextLevel) {
    Brawl brawl;
    const Car_Player& player = brawl.PutPlayer({0, 0, 0});
    const auto appear = [&] { brawl.CreateEnemyByType(Pool::Enemy::Car_Enemy_Alternator, {0, 0, 14}, Quat::Euler(0, 180, 0)); };
    {
        const Fight::Hold held({.stopsPlay = true});
        appear();
        brawl.Run(0.5f);
        PoolV2::FreeAll(); // as between two levels
    }
    appear();
    EXPECT_TRUE(brawl.RunUntil([&] { return player.IsShocked(); }));
}

TEST(Enemies, TheAshBurnsThePlayer) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    player.Object().SetLayer(8);
    brawl.PutEnemy<CarAsh>("enemies/Car_Enemy_Ash", {0, 0, 12}, 180);
    float burnt = 0;
    player.onTakeDamage().Add(player, [&](IActor*, auto type, float points) { burnt += type == Contracts::Car::DamageType::Flame ? points : 0; });
    EXPECT_TRUE(brawl.RunUntil([&] { return burnt > 3; }));
}

TEST(Enemies, AWreckNeitherBurnsNorShocks) {
    for (const char* path : {"enemies/Car_Enemy_Ash", "enemies/Car_Enemy_Alternator"}) {
        Brawl brawl;
        Car_Player& player = brawl.PutPlayer({0, 0, 0});
        auto& enemy = brawl.PutEnemy<Car_Enemy>(path, {0, 0, 30}, 180);
        brawl.Run(0.5f); // until the enemy's weapon is ready
        enemy.Kill();
        player.SetPosition(enemy.Position() + enemy.Forward() * 2.5f);
        brawl.Run(2);
        EXPECT_EQ(player.CurrentHP(), player.MaxHP()) << path;
    }
}

TEST(Enemies, TheCatapultHitsACarThatStandsStill) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    auto& enemy = brawl.PutEnemy<CarCatapult>("enemies/Car_Enemy_Catapult_01", {0, 0, 14}, 180);
    enemy.MaxSpeed = 0.01f; // the enemy stands still, too
    enemy.SetCurrentMaxSpeed(0.01f);
    const float hp = player.CurrentHP();
    EXPECT_TRUE(brawl.RunUntil([&] { return player.CurrentHP() < hp; }, 6));
    {
        player.SetPosition({0, 0, 2});
        const Fight::Hold held({.stopsPlay = true});
        brawl.Run(8);
        EXPECT_TRUE(enemy.Object().GetInChildren<BombCatapult>()->IsReloaded()) << "its bomb reloads while the game is on hold";
    }
    enemy.SetCanTurn(false);
    enemy.SetRotation({}); // faces away from the player
    brawl.Run(4);
    const float left = player.CurrentHP();
    brawl.Run(6);
    EXPECT_EQ(player.CurrentHP(), left);
}

TEST(Enemies, DontStayOnThePlayersRoof) {
    for (const char* path : {"enemies/Car_Enemy_Boss_02", "enemies/enemy_01_01"}) {
        Brawl brawl;
        const Car_Player& player = brawl.PutPlayer({0, 0, 0});
        const auto& rider = brawl.PutEnemy<Car_Enemy>(path, {0, 1, 0.2f}, 180);
        brawl.Run(1.5f);
        float above = 0; // seconds on the roof, out of three
        for (int i = 0; i < 30; ++i) {
            brawl.Run(0.1f);
            const Vec3 offset = rider.Position() - player.Position();
            if (offset.y > 0.3f && offset.Flat().Length() < 1.5f) above += 0.1f;
        }
        EXPECT_LT(above, 0.8f) << path;
    }
}

TEST(Enemies, GlanceOffThePlayersCarHeadOn) {
    for (const float offset : {-0.3f, 0.0f, 0.2f}) {
        Brawl brawl;
        const Car_Player& player = brawl.PutPlayer({0, 0, 0});
        const auto& enemy = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01", {offset, 0, 3}, 180);
        player.Rigidbody()->SetVelocity({0, 0, 10});
        enemy.Rigidbody()->SetVelocity({0, 0, -10});
        int frames = 0; // in which the enemy's center is inside the player's car
        for (int i = 0; i < 120; ++i) {
            brawl.Frames();
            const Vec3 position = player.GetTransform().InverseTransformPoint(enemy.Position());
            if (std::abs(position.x) < 0.5f && std::abs(position.z) < 1.2f) ++frames;
        }
        EXPECT_LT(frames, 6) << offset;
    }
}

TEST(Enemies, ABossPushesThePlayersCarAsideInsteadOfDrivingOverIt) {
    for (const float offset : {-0.3f, 0.0f}) {
        Brawl brawl;
        Car_Player& player = brawl.PutPlayer({0, 0, 0});
        const auto& boss = brawl.PutEnemy<Car_Enemy>("enemies/Car_Enemy_Boss_04", {offset, 0, 6}, 180);
        player.Rigidbody()->SetVelocity({0, 0, 10});
        player.MoveForward();
        boss.Rigidbody()->SetVelocity({0, 0, -10});
        int frames = 0; // in which the center of the player's car is inside the boss
        for (int i = 0; i < 120; ++i) {
            brawl.Frames();
            const Vec3 position = boss.GetTransform().InverseTransformPoint(player.Position());
            if (std::abs(position.x) < 0.5f && std::abs(position.z) < 1) ++frames;
        }
        EXPECT_LT(frames, 3) << offset;
    }
}

TEST(Enemies, ABossAndAPlayerWithTurboDontHopOverEachOther) {
    for (const float distance : {5.2f, 5.4f, 5.6f, 5.8f, 6.0f}) { // decides how deep inside each other they are at the first contact
        Brawl brawl;
        const Car_Player& player = brawl.PutPlayer({0, 0, 0});
        const auto& boss = brawl.PutEnemy<Car_Enemy>("enemies/Car_Enemy_Boss_04", {0, 0, distance}, 180);
        player.Rigidbody()->SetVelocity({0, 0, 24});
        boss.Rigidbody()->SetVelocity({0, 0, -10});
        float height = 0;
        for (int i = 0; i < 60; ++i) {
            brawl.Frames();
            height = std::max({height, player.Position().y, boss.Position().y});
        }
        EXPECT_LT(height, 0.3f) << distance;
    }
}

TEST(Enemies, ThePlayersCarDoesntGetUnderABossThatItPushes) {
    for (const float yaw : {0, 30, 60, 90, 120}) { // 0: the car pushes the boss from behind
        Brawl brawl;
        Car_Player& player = brawl.PutPlayer({0, 0, 0});
        auto& boss = brawl.PutEnemy<Car_Enemy>("enemies/Car_Enemy_Boss_04", {0, 0, 6}, yaw);
        boss.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
        boss.Stop();
        player.MoveForward();
        float height = 0;
        for (int i = 0; i < 180; ++i) {
            brawl.Frames();
            height = std::max(height, boss.Position().y);
        }
        EXPECT_LT(height, 0.1f) << yaw;
    }
}

TEST(Enemies, ABossIsNoWiderThanTheReachOfThePlayersJaws) { // a car that passes farther away would drive through its claws or legs
    Brawl brawl;
    const Car_Player& player = brawl.PutPlayer({0, 0, 0});
    const float jaws = player.EatTrigger->Object().Get<Collider>()->GetBounds().Size().x / 2;
    for (const char* path : {"enemies/Car_Enemy_Boss_01", "enemies/Car_Enemy_Boss_02", "enemies/Car_Enemy_Boss_04", "enemies/Car_Enemy_Boss_05"}) {
        const auto& boss = brawl.PutEnemy<Car_Enemy>(path, {0, 0, 40});
        const auto model = Models::Get({boss.Object().Find("Art")->Get<Model>()->File()});
        EXPECT_LT(model->GetBounds().max.x * boss.GetTransform().Scale().x, jaws + boss.PhysicGlobalWorldBounds().Size().x / 2) << path;
    }
}

TEST(Enemies, KeepTheirSizeWhileTheyBounce) {
    Brawl brawl;
    const auto size = [&](const char* path) {
        const auto& enemy = brawl.PutEnemy<Car_Enemy>(path, {0, 0.3f, 0});
        brawl.Run(1);
        return enemy.Object().Find("Art")->GetTransform().LocalScale().z;
    };
    EXPECT_LT(size("enemies/enemy_01_01_minion"), size("enemies/enemy_01_01"));
    EXPECT_LT(size("enemies/enemy_01_01"), size("enemies/enemy_03_01"));
}

TEST(Enemies, DontHopWhenTheyReturnAfterDyingOnTheirRoof) {
    Brawl brawl;
    brawl.PutPlayer({0, 0.1f, 0});
    const auto appear = [&] { return brawl.CreateEnemyByType(Pool::Enemy::enemy_02_01, {0, 0.3f, 30}, {}); };
    Car_Enemy& enemy = *appear();
    brawl.Run(0.5f);
    enemy.GetTransform().SetPose({{0, 0.9f, 30}, Quat::Euler(0, 0, 175)});
    enemy.LoseBalance(1, 1); // as when a wrecking ball hits it
    enemy.Kill();
    brawl.Run(enemy.DeathDelay_Sec + 0.2f);
    ASSERT_EQ(appear(), &enemy);
    for (int i = 0; i < 30; ++i) {
        brawl.Steps();
        ASSERT_LT(enemy.Position().y, 0.4f);
    }
}

TEST(Enemies, LeaveOnlyScrapsBehind) {
    for (const auto& file : std::filesystem::directory_iterator(Files::Assets() / "templates/enemies")) {
        const std::string kind = file.path().stem().string();
        Brawl brawl;
        brawl.PutPlayer({0, 0, -30});
        SceneObject* object = Templates::Make("enemies/" + kind);
        auto* enemy = object->Get<Car_Enemy>();
        object->SetActive(true);
        AbstractLevelController::AliensFactory->AddEnemy(*enemy, true);
        brawl.Run(0.5f);
        enemy->Kill();
        brawl.Run(0.5f);
        const auto isLeft = [](const Component* part) { return part->Object().IsActive() && !part->Object().GetInParents<Car_Scrap>(); };
        for (const auto* model : object->GetAllInChildren<Model>()) EXPECT_FALSE(isLeft(model)) << kind << ": " << model->Object().Name();
        for (const auto* mark : object->GetAllInChildren<GroundMark>()) EXPECT_FALSE(isLeft(mark)) << kind << ": " << mark->Object().Name();
    }
}

TEST(Enemies, BlastsDontThrowScrapsOutOfView) {
    Brawl brawl;
    brawl.PutPlayer({0, 0, -30});
    auto& enemy = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01", {});
    enemy.Kill();
    brawl.Run(1);
    Blast{enemy.Position() - Vec3{0, 0.5f, 0}, 6, 12000, 6}.GoOff();
    float highest = 0;
    for (int i = 0; i < 60; ++i, brawl.Frames())
        for (const auto* scrap : enemy.Object().GetAllInChildren<Car_Scrap>()) highest = std::max(highest, scrap->GetTransform().Position().y);
    EXPECT_GT(highest, 1);
    EXPECT_LT(highest, 14) << "the camera is at height 16";
}

TEST(Enemies, APackSpreadsOutWhileChasing) {
    Brawl play;
    auto& car = play.PutPlayer({0, 0.1f, 40});
    std::vector<Car_Enemy*> pack;
    for (int i = 0; i < 12; ++i)
        pack.push_back(&play.PutEnemy<Car_Enemy>("enemies/enemy_01_01", {float(i % 3) * 1.8f - 2, 0.1f, float(i / 3) * 3 - 40}));
    const auto isNear = [&] { return std::ranges::any_of(pack, [&](auto* each) { return Distance(each->Position(), car.Position()) < 8; }); };
    ASSERT_TRUE(play.RunUntil(isNear, 20));
    int close = 0;
    for (auto* one : pack)
        for (auto* other : pack) close += one < other && Distance(one->Position(), other->Position()) < 2.4f;
    EXPECT_LT(close, 6) << "pairs that touch";
}

TEST(Enemies, AttackInTurnsAndShowWhoIsNext) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0.1f, 0});
    player.EatTrigger->Object().SetActive(false);
    std::vector<Car_Enemy*> pack;
    for (int i = 0; i < 9; ++i) {
        const Vec3 side = Quat::Euler(0, float(i) * 40, 0) * Vec3{0, 0, 12};
        pack.push_back(&brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01", side, float(i) * 40 + 180));
    }
    std::set<const IActor*> eaters;
    player.onTakeDamage().Add(player, [&](IActor* attacker, auto, float) { eaters.insert(attacker); });
    int steps = 0, crowded = 0, heaped = 0;
    for (; steps < 1500; ++steps) {
        brawl.Steps();
        EXPECT_LE(std::ranges::count_if(pack, [](const Car_Enemy* each) { return each->Threat->IsActive(); }), 3);
        crowded += std::ranges::count_if(pack, [&](const Car_Enemy* each) { return Distance(each->Position(), player.Position()) < 4; }) > 4;
        heaped += std::ranges::any_of(pack, [&](const Car_Enemy* one) {
            return std::ranges::any_of(pack,
                                       [&](const Car_Enemy* other) { return one != other && Distance(one->Position(), other->Position()) < 1.6f; });
        });
    }
    EXPECT_GT(eaters.size(), 1u) << "different enemies attack";
    EXPECT_LT(crowded, steps / 20);
    EXPECT_LT(heaped, steps / 20) << "the enemies keep apart";
}

TEST(Enemies, TheLastOneCanBeCaughtByTurning) {
    for (const float direction : {0.0f, 135.0f, 180.0f, 315.0f}) {
        Brawl brawl;
        Car_Player& player = brawl.PutPlayer({0, 0.1f, 0});
        const Ref<Car_Enemy> last = &brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01", Quat::Euler(0, direction, 0) * Vec3{0, 0, 12}, direction + 180);
        player.SetCanGo(true);
        player.SetTurnRight(true);
        EXPECT_TRUE(brawl.RunUntil([&] { return !last || last->IsDeath(); }, 40)) << "it kept circling, from " << direction;
    }
}

/// Some players can't tell red from green.
TEST(Enemies, AttackersHaveAPulsingLight) {
    Brawl brawl;
    auto& enemy = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01", {});
    const auto size = [&] {
        float all = 0;
        for (const auto* mark : enemy.Object().GetAllInChildren<GroundMark>()) all += mark->Object().IsActive() ? mark->radius : 0;
        return all;
    };
    for (const bool attacks : {false, true, false, true}) {
        enemy.ShowAttack(attacks);
        brawl.Frames();
        const float before = size();
        EXPECT_EQ(brawl.RunUntil([&] { return std::abs(size() - before) > 0.2f; }, 1), attacks);
    }
}

TEST(Enemies, RecoilWhenBitten) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    for (const auto& [path, jerks] : {std::pair{"enemies/enemy_03_01", true}, {"enemies/Car_Enemy_Boss_04", false}}) {
        auto& enemy = brawl.PutEnemy<Car_Enemy>(path, {0, 0, 4});
        enemy.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
        enemy.Stop();
        brawl.Run(0.2f);
        for (int step = 0; step < 25; ++step) { // one bite of half a second
            enemy.TakeDamage(&player, Contracts::Car::DamageType::Eat, 0.6f);
            brawl.Steps();
        }
        EXPECT_NEAR(enemy.Position().z, jerks ? 5 : 4, 0.5f) << path;
        enemy.Object().SetActive(false);
    }
}

TEST(Enemies, DontJumpBackFartherOnADeck) {
    Brawl brawl;
    brawl.PutPlayer({0, 0, 20});
    SceneObject& deck = SceneObject::Create("Deck");
    deck.SetLayer(Layers::Ground);
    deck.SetTag(GameConstants::TagGround);
    deck.Add<BoxCollider>().SetSize({16, 2, 16});
    auto& enemy = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01", {0, 1, 0});
    enemy.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    enemy.Stop();
    brawl.Run(0.5f);
    enemy.JumpBack();
    brawl.Run(1);
    EXPECT_NEAR(enemy.Position().z, -4.4f, 0.5f) << "as far as on the ground";
}

TEST(Enemies, FlashWhenHitButBossesHardlyForAScratch) {
    Brawl brawl;
    const auto brightest = [&](Car_Enemy& enemy, float damage) {
        enemy.TakeDamage(nullptr, Contracts::Car::DamageType::Bullet, damage);
        float flash = 0;
        for (int frame = 0; frame < 20; ++frame, brawl.Frames()) flash = std::max(flash, enemy.GetInChildren<Model>()->Material().flash);
        return flash;
    };
    auto& enemy = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_02", {0, 0, 4});
    auto& boss = brawl.PutEnemy<Car_Enemy>("enemies/Car_Enemy_Boss_01", {0, 0, 12});
    brawl.Run(0.5f);
    EXPECT_GT(brightest(enemy, 1), 0.2f);
    EXPECT_GT(brightest(boss, 100), 0.2f);
    const float scratch = brightest(boss, 1);
    EXPECT_GT(scratch, 0);
    EXPECT_LT(scratch, 0.05f);
}

TEST(Enemies, BossesPassThePlayerThenAttackAgain) {
    for (const char* path : {"enemies/Car_Enemy_Boss_01", "enemies/Car_Enemy_Boss_04"}) {
        Brawl brawl;
        Car_Player& player = brawl.PutPlayer({0, 0, 0});
        player.SetDriveController(std::make_shared<DriveEscapingAI>(15.0f));
        player.RunDrive();
        auto& boss = brawl.PutEnemy<AbstractCarBoss>(path, {2, 0, 20}, 180);
        const auto distance = [&] { return Distance(boss.Position(), player.Position()); };
        for (int pass = 0; pass < 2; ++pass) {
            EXPECT_TRUE(brawl.RunUntil([&] { return distance() < 5; }, 15)) << path;
            EXPECT_TRUE(brawl.RunUntil([&] { return distance() > 7; }, 4)) << path;
        }
        EXPECT_LT(player.CurrentHP(), player.MaxHP()) << path;
    }
}

TEST(Enemies, TheChaferChargesAndBitesOnce) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    auto& boss = brawl.PutEnemy<CarBossChafer>("enemies/Car_Enemy_Boss_04", {0, 0, 40}, 180);
    auto& jaws = *boss.Object().GetInChildren<CarBoss_TurboBite>();
    boss.EatDmgPerFrame = 0;
    boss.Stop();
    boss.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    boss.Drive().DistToTarget = 12;
    brawl.Run(6.5f);
    boss.SetPosition({0, 0, 12});
    EXPECT_FALSE(jaws.IsBiting());
    boss.Shock(1, 0);
    brawl.Run(0.9f);
    EXPECT_FALSE(jaws.IsBiting()) << "a shocked boss doesn't bite";
    ASSERT_TRUE(brawl.RunUntil([&] { return jaws.IsBiting(); }, 1.5f));
    EXPECT_FALSE(boss.CanTurn());
    const float hp = player.CurrentHP();
    ASSERT_TRUE(brawl.RunUntil([&] { return player.CurrentHP() < hp; }, 2.5f));
    brawl.Run(1);
    EXPECT_FLOAT_EQ(player.CurrentHP(), hp - 20);
    EXPECT_TRUE(boss.CanTurn());
    EXPECT_TRUE(boss.IsShocked()) << "the charge exhausts the boss";
    player.SetPosition({0, 0, 0});
    boss.GetTransform().SetPose({{0, 0, 12}, Quat::Euler(0, 180, 0)});
    ASSERT_TRUE(brawl.RunUntil([&] { return jaws.IsBiting(); }, 12));
    boss.SetEndGame();
    EXPECT_FALSE(jaws.IsBiting()) << "the level is over";
}

TEST(Enemies, BossesWarnAttackAndThenTire) {
    for (const char* kind : {"01", "02", "05"}) {
        SCOPED_TRACE(kind);
        Brawl brawl;
        Car_Player& player = brawl.PutPlayer({0, 0, 0});
        player.IsImmortal = true;
        auto& boss = brawl.PutEnemy<AbstractCarBoss>(std::string("enemies/Car_Enemy_Boss_") + kind, {0, 0, -12});
        const auto shows = [&](const char* sign) { return boss.Object().Find(sign)->IsActive(); };
        ASSERT_TRUE(brawl.RunUntil([&] { return shows("Warning"); }, 20));
        EXPECT_FALSE(shows("Weary"));
        const auto isWeary = [&] {
            if (boss.Position().y > 1) boss.Shock(0.3f, 0); // a drone keeps the boss shocked until after the landing
            return shows("Weary");
        };
        ASSERT_TRUE(brawl.RunUntil(isWeary, 25));
        const auto isFighting = [&] { return shows("Warning") || !boss.IsShocked(); };
        EXPECT_FALSE(brawl.RunUntil([&] { return shows("Weary") && isFighting(); }, 4)) << "a tired boss can't attack";
        EXPECT_FALSE(shows("Weary"));
        EXPECT_FALSE(shows("Fury"));
        boss.TakeDamage(&player, Contracts::Car::DamageType::Bullet, boss.MaxHP() * 0.6f);
        brawl.Frames(2);
        EXPECT_TRUE(shows("Fury"));
        boss.KillCompletely();
        brawl.Frames(2);
        EXPECT_FALSE(shows("Fury") || shows("Warning"));
    }
}

TEST(Enemies, BossesStopAttackingOnceTheLevelIsOver) {
    for (const auto& [kind, dies] : {std::pair("01", false), {"02", false}, {"05", false}, {"05", true}}) {
        SCOPED_TRACE(Format("{} {}", kind, dies));
        Brawl brawl;
        brawl.PutPlayer({0, 0, 0}).IsImmortal = true;
        auto& boss = brawl.PutEnemy<AbstractCarBoss>(std::string("enemies/Car_Enemy_Boss_") + kind, {0, 0, -12});
        const auto shows = [&](const char* sign) { return boss.Object().Find(sign)->IsActive(); };
        ASSERT_TRUE(brawl.RunUntil([&] { return shows("Warning"); }, 20));
        const int enemies = AbstractLevelController::AliensFactory->GetEnemyCount();
        dies ? boss.KillCompletely() : boss.SetEndGame(); // dead cars aren't notified of the level's end
        brawl.EndPlay();
        brawl.Frames();
        Sound::TakePlayed();
        for (int frame = 0; frame < 240; ++frame) {
            brawl.Frames();
            ASSERT_FALSE(shows("Warning") || shows("Weary") || boss.IsShocked()) << frame;
            ASSERT_TRUE(Scenes::FindAll<Bullet>().empty()) << frame;
        }
        for (const auto& sound : Sound::TakePlayed()) EXPECT_FALSE(sound.ends_with("boss_spider/breed"));
        if (!dies) EXPECT_EQ(AbstractLevelController::AliensFactory->GetEnemyCount(), enemies) << "no more minions are spawned";
    }
}

TEST(Enemies, ABossThatRespawnsRestartsItsMusic) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    auto& boss = brawl.PutEnemy<AbstractCarBoss>("enemies/Car_Enemy_Boss_01", {0, 0, 20}, 180);
    const auto& music = *boss.Object().Find("Music")->Get<SoundEmitter>();
    boss.TakeDamage(&player, Contracts::Car::DamageType::Bullet, boss.MaxHP() * 0.8f);
    EXPECT_EQ(music.Parameter("enemyCount"), 1);
    boss.Object().SetActive(false);
    boss.Object().SetActive(true);
    EXPECT_EQ(music.Parameter("enemyCount"), 0);
}

TEST(Enemies, TheRaiderKingLandsInTheWarningRing) {
    for (const bool stays : {true, false}) {
        SCOPED_TRACE(stays);
        Brawl brawl;
        Car_Player& player = brawl.PutPlayer({0, 0, 0});
        auto& boss = brawl.PutEnemy<AbstractCarBoss>("enemies/Car_Enemy_Boss_01", {0, 0, -12});
        boss.EatDmgPerFrame = 0;
        const SceneObject& ring = *boss.Object().Find("Warning");
        ASSERT_TRUE(brawl.RunUntil([&] { return ring.IsActive(); }, 20));
        boss.Shock(1.5f, 0);
        EXPECT_FALSE(brawl.RunUntil([&] { return boss.Position().y > 0.5f; }, 1.4f)) << "a shocked boss doesn't jump";
        brawl.Run(0.3f); // the boss is in the air by now
        if (!stays) boss.SetRotation(Quat::Euler(0, 0, 150));
        player.SetPosition(ring.GetTransform().Position() + Vec3{stays ? 0.0f : 9.0f, 0, 0});
        player.Rigidbody()->SetVelocity({});
        const float hp = player.CurrentHP();
        ASSERT_TRUE(brawl.RunUntil([&] { return boss.IsShocked(); }, 2));
        EXPECT_EQ(player.CurrentHP() < hp, stays);
        EXPECT_GT(boss.GetTransform().Up().y, 0.9f) << "lands on its wheels even after a collision";
    }
}

/// Until the shot is fired, the ring may follow the player.
TEST(Enemies, TheScorpionsWarningRingStaysWhileTheShotFlies) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 9});
    auto& boss = brawl.PutEnemy<AbstractCarBoss>("enemies/Car_Enemy_Boss_02", {0, 0, -12});
    const SceneObject& ring = *boss.Object().Find("Warning");
    Vec3 before;
    bool wasInAir = false;
    for (int frame = 0; frame < 3600; ++frame) {
        player.SetPosition(Quat::Euler(0, float(frame), 0) * Vec3{0, 0, 9});
        brawl.Frames();
        const Vec3 position = ring.GetTransform().Position();
        const auto shots = Scenes::FindAll<Bullet>();
        if (!shots.empty()) {
            const Transform& shot = shots.front()->GetTransform();
            ASSERT_TRUE(ring.IsActive()) << "the ring is shown while the shot flies";
            ASSERT_LT(Distance(position, before), 0.01f) << frame;
            if (!wasInAir) EXPECT_LT(Angle(shot.Forward().Flat(), (position - shot.Position()).Flat()), 5) << "the shot flies toward its ring";
        }
        before = position;
        wasInAir = !shots.empty();
    }
}

TEST(Enemies, TheSpiderSpawnsMinionsAndEvenMoreOnDeath) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, -60});
    auto& boss = brawl.PutEnemy<CarBossSpider>("enemies/Car_Enemy_Boss_05", {0, 0, 0});
    const auto count = [] { return AbstractLevelController::AliensFactory->GetEnemyCount(); };
    brawl.Run(2.8f);
    EXPECT_EQ(count(), 1);
    brawl.Run(1);
    const int brood = count() - 1;
    EXPECT_GE(brood, 1);
    EXPECT_LE(brood, 3);
    boss.TakeDamage(&player, Contracts::Car::DamageType::Bullet, 100000);
    EXPECT_TRUE(boss.IsDeath());
    brawl.Run(0.5f);
    EXPECT_GE(count(), brood + 5);
    Sound::TakePlayed();
    brawl.Run(2.5f);
    const auto isBreeding = [](const auto& sound) { return sound.ends_with("boss_spider/breed"); };
    EXPECT_TRUE(std::ranges::any_of(Sound::TakePlayed(), isBreeding)) << "the next brood is due by then";
}

TEST(Enemies, TheSpiderSpawnsMinionsOnlyOnFreeGround) {
    Brawl brawl;
    auto& wall = brawl.Add<BoxCollider>("Wall", {0, 1, -7.5f}); // just behind the boss, where its nest is
    wall.Object().SetLayer(Layers::Object);
    wall.SetSize({60, 2, 10});
    brawl.Frames();
    Navigation::BakeScene(1u << Layers::Ground, 1u << Layers::Object);
    brawl.PutPlayer({0, 0, 60});
    auto& boss = brawl.PutEnemy<CarBossSpider>("enemies/Car_Enemy_Boss_05", {0, 0, 0});
    boss.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    int born = 0;
    AbstractLevelController::AliensFactory->onCreated.Add(boss, [&](Car_Enemy& minion) {
        ++born;
        EXPECT_GT(minion.Position().z, -2) << "not inside the wall";
        EXPECT_GT(Distance(minion.Position(), boss.Position()), 2) << "not inside the boss";
    });
    brawl.Run(4);
    boss.Kill();
    brawl.Run(0.5f);
    EXPECT_GE(born, 6);
}

TEST(Enemies, TheScorpionShootsPoisonAtThePlayer) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    auto& boss = brawl.PutEnemy<CarBossScorpion>("enemies/Car_Enemy_Boss_02", {0, 0, 9}, 180);
    boss.EatDmgPerFrame = 0;
    boss.MaxSpeed = 0.01f;
    boss.SetCurrentMaxSpeed(0.01f);
    const float hp = player.CurrentHP();
    EXPECT_TRUE(brawl.RunUntil([&] { return player.CurrentHP() < hp; }, 5));
    player.SetPosition({0, 0, 5}); // so close that the boss's shots hit its own back
    brawl.Run(5);
    for (const auto* puddle : Scenes::FindAll<TrapPoison>()) EXPECT_LT(puddle->GetTransform().Position().y, 0.1f) << "puddles are on the ground";
    boss.KillCompletely();
    brawl.Run(9); // until the last puddle has dried up
    const float left = player.CurrentHP();
    brawl.Run(5);
    EXPECT_EQ(player.CurrentHP(), left);
}

/// Lays a closed track through the points. Every boss train that is created from then on drives along it.
static CarTrainDriveHandler& AddTrack(Brawl& brawl, const std::array<Vec3, 6>& points) {
    std::string text = R"(<object id="Track"><SmoothWayMono wayPointsTransforms="1; 2; 3; 4; 5; 6"/><CarTrainDriveHandler smoothWayMono="."/>)";
    int id = 0;
    for (const Vec3 point : points) text += Format("<object id=\"{}\" at=\"{},{},{}\"/>", ++id, point.x, point.y, point.z);
    Templates::Put("track", SceneReader::ReadTemplateText(text + "</object>", "track"));
    auto& handler = brawl.Make<CarTrainDriveHandler>("track");
    AbstractLevelController::AliensFactory->onCreated.Add(handler, [target = &handler](Car_Enemy& enemy) { target->OnNewActor(enemy); });
    return handler;
}

TEST(Enemies, TheTrainFollowsItsTrackAndItsWagonsAttack) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    auto& handler = AddTrack(brawl, {{{0, 0, 11}, {9.5f, 0, 5.5f}, {9.5f, 0, -5.5f}, {0, 0, -11}, {-9.5f, 0, -5.5f}, {-9.5f, 0, 5.5f}}});
    auto& train = brawl.PutEnemy<CarBossTrain>("enemies/Car_Enemy_Boss_03", {0, 0, 40});
    brawl.Run(2);
    const Vec3 before = train.Position();
    EXPECT_NEAR(before.Length(), 11, 0.3f);
    const Transform& wheel = train.Object().Find("wheel_front_r")->GetTransform();
    const Quat turned = wheel.LocalRotation();
    brawl.Frames(5);
    EXPECT_GT(Angle(turned, wheel.LocalRotation()), 30);
    brawl.Run(1 - 5.0f / 60);
    EXPECT_NEAR(Distance(train.Position(), before), train.MaxSpeedStat(), 1);
    for (size_t i = 0; i < train.Wagons().size(); ++i) EXPECT_NEAR(train.Wagons()[i]->Position().Length(), 11, 0.5f);

    // The guns and the catapult hit a player inside the circular track, the bombs hit a player who follows the train.
    std::set<Contracts::Car::DamageType> types;
    std::set<const IActor*> throwers;
    player.onTakeDamage().Add(handler, [&](IActor* attacker, Contracts::Car::DamageType type, float) {
        types.insert(type);
        if (attacker) throwers.insert(attacker);
    });
    const AbstractWagon &catapult = *train.Wagons()[1], &bombs = *train.Wagons()[2];
    EXPECT_TRUE(brawl.RunUntil([&] { return types.contains(Contracts::Car::DamageType::Bullet); }, 20));
    EXPECT_TRUE(brawl.RunUntil([&] { return throwers.contains(&catapult); }, 40));
    const auto follow = [&] {
        player.SetPosition(bombs.Position() - bombs.Forward() * 4);
        return throwers.contains(&bombs);
    };
    EXPECT_TRUE(brawl.RunUntil(follow, 10));
    player.SetPosition({0, 0, -60});
    brawl.Run(60);
    EXPECT_LE(Scenes::FindAll<Bomb>().size(), 4u) << "bombs don't pile up on the track";

    const auto isInTheWay = [&] {
        Collider* found[1];
        return Physics::OverlapSphere(bombs.Position() + Vec3{0, 0.5f, 0}, 0.1f, found, Physics::Mask(Layers::Enemy)) > 0;
    };
    EXPECT_TRUE(isInTheWay());
    train.Wagons()[2]->TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, 1000);
    brawl.Run(0.5f);
    EXPECT_FALSE(isInTheWay()) << "a wrecked wagon doesn't block the way";
    train.Kill();
    brawl.Run(4);
    EXPECT_FALSE(train.IsActive());
    EXPECT_TRUE(catapult.IsActive()) << "the wagons stay where they are";
    Templates::Clear();
}

TEST(Enemies, ACarThatDrivesIntoTheTrainBitesItAndStaysOutside) {
    for (const float ahead : {0.0f, 3.0f}) { // the train drives on, so the car hits it near its rear, or near its front
        Brawl brawl;
        Car_Player& player = brawl.PutPlayer({30, 0, 0}, -90);
        AddTrack(brawl, {{{0, 0, -60}, {0, 0, -30}, {0, 0, 30}, {0, 0, 60}, {-50, 0, 60}, {-50, 0, -60}}});
        auto& train = brawl.PutEnemy<CarBossTrain>("enemies/Car_Enemy_Boss_03", {0, 0, 40});
        ASSERT_TRUE(brawl.RunUntil([&] { return std::abs(train.Position().z) < 20; }, 60));
        player.SetPosition(train.Position() + Vec3{4.4f, 0.1f, ahead});
        player.Rigidbody()->SetVelocity({-10, 0, 0});
        player.MoveForward();
        const float hp = train.CurrentHP();
        float nearest = 10, highest = 0; // distance between the car's nose and the middle of the train; height of the car
        for (int i = 0; i < 60; ++i) {
            brawl.Frames();
            nearest = std::min(nearest, player.GetTransform().TransformPoint({0, 0.3f, 1.2f}).x - train.Position().x);
            highest = std::max(highest, player.Position().y);
        }
        EXPECT_GT(nearest, 0.8f) << ahead;
        EXPECT_LT(highest, 0.3f) << ahead;
        EXPECT_LT(train.CurrentHP(), hp) << ahead;
        Templates::Clear();
    }
}

TEST(Enemies, TheTrainIsCompleteAgainInTheNextLevel) {
    Play play("flat");
    for (int visit = 0; visit < 2; ++visit) {
        auto* train = PoolV2::Spawn<CarBossTrain>(Pool::Enemy::Car_Enemy_Boss_03, {});
        ASSERT_TRUE(train);
        play.Run(0.1f);
        ASSERT_EQ(train->Wagons().size(), 3u);
        for (const auto& wagon : train->Wagons()) {
            ASSERT_TRUE(wagon);
            EXPECT_FALSE(wagon->IsDeath());
            wagon->Kill();
        }
        play.Open("flat");
        EXPECT_TRUE(Scenes::FindAll<AbstractWagon>().empty());
    }
}

TEST(Turrets, FaceForwardWhenAnInvaderReturns) {
    Brawl brawl;
    brawl.PutPlayer({0, 0.1f, 0});
    Car_Enemy* enemy = nullptr;
    const auto appear = [&] {
        enemy = PoolV2::Spawn<Car_Enemy>(Pool::Enemy::enemy_02_03, {{0, 0.3f, 8}, Quat::Euler(0, 90, 0)});
        AbstractLevelController::AliensFactory->AddEnemy(*enemy, true);
        enemy->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    };
    const auto turned = [&] { return Angle(enemy->TopGunPlatform->RotatePlatform->Forward(), enemy->Forward()); };
    for (int life = 0; life < 2; ++life) {
        appear();
        brawl.Run(0.1f);
        EXPECT_LT(turned(), 3);
        brawl.Run(3);
        EXPECT_GT(turned(), 60) << "toward the player";
        PoolV2::FreeAll();
    }
}

TEST(Turrets, AreMountedAndShootWhenEquipped) {
    Brawl brawl;
    Car_Player& player = brawl.PutPlayer({0, 0, 0});
    using Type = EquipmentType;
    BasePlayerModel model(std::make_shared<BaseCarData>(1, 1), Teams::Team_1);
    model.SetSlots({std::make_shared<EquipmentSlot>(0, Type::Turret, true, EquipmentData{Type::Turret, 2, 1})});
    player.ReInitEquipments(model);
    EXPECT_TRUE(player.TopGunPlatform->IsGunEquiped());
    auto& enemy = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_01", {5, 0, 5}, 180);
    enemy.SetCurrentMaxSpeed(0);
    enemy.MaxSpeed = 0;
    EXPECT_TRUE(brawl.RunUntil([&] { return enemy.CurrentHP() < enemy.MaxHP(); }, 6));
}
