#include "engine/navigation/navigation.h"
#include "engine/render/particles.h"
#include "game/actors/car_civil_train.h"
#include "game/actors/revive_system.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/level/breakable_prop.h"
#include "game/level/collectibles.h"
#include "game/level/destructibles/cocoon.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/level_controller.h"
#include "game/level/prizes.h"
#include "game/level/resource_pickups.h"
#include "game/level/train_drop_controller.h"
#include "game/level/traps/crushing_traps.h"
#include "game/level/traps/damage_zones.h"
#include "game/level/traps/explosive_trap.h"
#include "game/weapons/bomb.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

namespace {
struct Drive {
    float damage = 0, high = 0, distance = 0;
};
/// Drives straight ahead for five seconds, through a trap if one is named.
Drive DriveThrough(const std::string& trap) {
    Brawl brawl;
    auto& car = brawl.PutPlayer({0.3f, 0.1f, -8});
    if (!trap.empty()) brawl.MakeObject("traps/" + trap);
    car.SetCanGo(true);
    Drive drive;
    for (int i = 0; i < 50; ++i) {
        brawl.Run(0.1f);
        drive.high = std::max(drive.high, car.Position().y);
    }
    EXPECT_GT(car.GetTransform().Up().y, 0.8f);
    EXPECT_FALSE(car.Rigidbody()->IsKinematic());
    drive.damage = car.MaxHP() - car.CurrentHP();
    drive.distance = car.Position().z + 8;
    return drive;
}
}

TEST(Traps, EachHasItsOwnEffectOnACarThatDrivesThrough) {
    struct Case {
        const char* trap;
        float least, most;      // damage
        bool isThrown;          // into the air
        float slowest, fastest; // distance covered, divided by the distance without a trap
    };
    const float freeDistance = DriveThrough("").distance;
    for (const Case& each : std::initializer_list<Case>{{"press", 3, 60, false, 0.6f, 1.01f},
                                                        {"teeth", 30, 30, false, 0.2f, 0.7f},
                                                        {"spikes", 20, 20, false, 0.9f, 1.01f},
                                                        {"saw", 12, 60, false, 0.5f, 1.01f},
                                                        {"magnet", 0, 0, false, 0, 0.3f},
                                                        {"trampoline", 0, 0, true, 0.4f, 0.9f},
                                                        {"springboard", 0, 0, false, 1.02f, 1.3f},
                                                        {"geyser", 12, 12, true, 0.4f, 0.9f},
                                                        {"fire", 8, 20, false, 0.9f, 1.01f},
                                                        {"drop", 6, 60, false, 0.6f, 1.01f},
                                                        {"poison", 3, 15, false, 0.9f, 1.01f},
                                                        {"mud", 2, 6, false, 0.9f, 1.01f},
                                                        {"barrels", 20, 50, false, 0.6f, 1.1f}}) {
        SCOPED_TRACE(each.trap);
        const Drive drive = DriveThrough(each.trap);
        EXPECT_GE(drive.damage, each.least - 0.1f);
        EXPECT_LE(drive.damage, each.most + 0.1f);
        EXPECT_EQ(drive.high > 1.2f, each.isThrown) << drive.high;
        EXPECT_GE(drive.distance, each.slowest * freeDistance);
        EXPECT_LE(drive.distance, each.fastest * freeDistance);
    }
}

TEST(Traps, GeysersAndFiresWarnBeforeEachEruption) {
    for (const std::string name : {"geyser", "fire"}) {
        SCOPED_TRACE(name);
        Brawl brawl;
        const SceneObject& trap = brawl.MakeObject("traps/" + name);
        const SceneObject& jet = *trap.Find("Jet");
        const auto& warning = *trap.Find("Warning")->Get<ParticleEffect>();
        for (int eruption = 0; eruption < 2; ++eruption) {
            ASSERT_TRUE(brawl.RunUntil([&] { return !jet.IsActive(); }, 3));
            EXPECT_EQ(warning.ParticleCount(), 0);
            ASSERT_TRUE(brawl.RunUntil([&] { return warning.ParticleCount() > 0; }, 3));
            brawl.Run(0.7f);
            EXPECT_FALSE(jet.IsActive()) << "there is time to turn away";
            EXPECT_GT(warning.ParticleCount(), 0);
            ASSERT_TRUE(brawl.RunUntil([&] { return jet.IsActive(); }, 0.5f));
        }
    }
}

TEST(Traps, AMagnetDoesntPullCarsBeforeTheStart) {
    Brawl brawl;
    const auto& car = brawl.PutPlayer({0, 0.1f, -4});
    brawl.MakeObject("traps/magnet");
    Fight::Hold countDown({.stopsPlay = true});
    brawl.Run(3);
    EXPECT_NEAR(car.Position().z, -4, 0.1f);
    countDown.Release();
    brawl.Run(3);
    EXPECT_GT(car.Position().z, -3);
}

TEST(Traps, AWreckInATrapDoesntFallThroughTheGround) {
    Brawl brawl;
    auto& car = brawl.PutPlayer({0.3f, 0.1f, -8});
    brawl.MakeObject("traps/teeth");
    car.TakeDamage(nullptr, Contracts::Car::DamageType::Bullet, car.CurrentHP() - 10);
    car.SetCanGo(true);
    ASSERT_TRUE(brawl.RunUntil([&] { return car.IsDeath(); }, 5));
    brawl.Run(2);
    EXPECT_GT(car.Position().y, -0.1f) << "the wreck stays on the ground";
}

TEST(Traps, AFallingKegHurtsOnlyEnemies) {
    Brawl brawl;
    PoolV2::Spawn<Bomb>(Pool::Bomb::bomb2, {})->Dmg = 1; // as if the player had thrown this pooled bomb, which changes its damage
    PoolV2::FreeAll();
    const auto& car = brawl.PutPlayer({3, 0.1f, 0});
    brawl.MakeObject("traps/drop");
    auto& hunter = brawl.PutEnemy<Car_Enemy>("enemies/enemy_01_02", {0, 0.1f, -2.5f});
    hunter.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
    const float whole = hunter.CurrentHP();
    brawl.Run(2);
    EXPECT_LT(hunter.CurrentHP(), whole - 30);
    EXPECT_EQ(car.CurrentHP(), car.MaxHP());
}

TEST(Traps, ACarThatFallsOntoATrampolineGetsOffIt) {
    Brawl brawl;
    brawl.Make<Trap>("traps/trampoline");
    auto& car = brawl.PutPlayer({0, 2, 0});
    brawl.Run(6);
    EXPECT_GT(car.Position().Flat().Length(), 1);
    EXPECT_LT(car.Position().y, 0.2f);
}

TEST(Traps, TheWreckingBallSwingsAndKnocksCarsAside) {
    Brawl brawl;
    auto& car = brawl.PutPlayer({0, 0.1f, 0});
    auto& trap = brawl.Make<Trap>("traps/pendulum");
    const Transform& arm = trap.Object().Find("arm")->GetTransform();
    float least = 0, most = 0;
    for (int i = 0; i < 200; ++i) {
        brawl.Steps();
        const float angle = std::remainder(arm.LocalEulerAngles().z, 360.0f);
        least = std::min(least, angle);
        most = std::max(most, angle);
    }
    EXPECT_NEAR(least, -34, 3);
    EXPECT_NEAR(most, 34, 3);
    EXPECT_LE(car.CurrentHP(), car.MaxHP() - 18);
    EXPECT_GT(Distance(car.Position(), {}), 1);
}

TEST(Traps, LootStaysWithinReach) {
    Play play("3_6"); // a level with a saw, and with bushes behind the walls
    play.CountDown();
    auto& level = *Level_Controller::Instance();
    level.Player()->isCanTakeDmg = false; // also keeps the car from driving
    for (auto* bush : Scenes::FindAll<BreakableProp>()) bush->OnBlast({}, level.Player()->Team());
    const Vec3 saw = Scenes::FindFirst<Trap_Saw>()->GetTransform().Position();
    const Vec3 start = level.Player()->Position() + Vec3{3, 0, 3};
    for (const Vec3 place : {saw, start}) level.Resources()->ResourcesSpawn(place, 10);
    for (int blast = 0; blast < 4; ++blast) {
        play.Run(1);
        Blast{start}.GoOff();
    }
    const auto loot = Scenes::FindAll<ResourceCollectible>();
    EXPECT_GT(loot.size(), 25u);
    for (const auto* pickup : loot) {
        Vec3 road;
        const Vec3 place = pickup->GetTransform().Position();
        EXPECT_TRUE(place.y > -0.5f && Navigation::NearestPoint(place, 2, road)) << place.x << " " << place.y << " " << place.z;
    }
}

TEST(Traps, PoisonDriesUpOnlyAfterInit) {
    Brawl brawl;
    auto& lasting = *PoolV2::Get<Trap>(Pool::Trap::long_duration_poison);
    auto& spat = *PoolV2::Get<Trap>(Pool::Trap::poison);
    for (Trap* trap : {&lasting, &spat}) trap->Object().SetActive(true);
    spat.Init();
    brawl.Run(7.5f);
    EXPECT_TRUE(lasting.IsUsing());
    EXPECT_FALSE(spat.IsUsing());
    EXPECT_EQ(PoolV2::Get<Trap>(Pool::Trap::poison), &spat);
    EXPECT_EQ(spat.GetTransform().LocalScale(), Vec3::One());
    spat.Object().SetActive(true);
    spat.Init();
    brawl.Run(6);
    EXPECT_LT(spat.GetTransform().LocalScale().x, 0.9f);
    PoolV2::FreeAll(); // the level ends meanwhile
    EXPECT_EQ(spat.GetTransform().LocalScale(), Vec3::One());
}

TEST(Traps, BarrelsExplodeInAChain) {
    Brawl brawl;
    auto& first = brawl.Make<Trap_ExplosionDamage>("traps/barrels", {0, 0, 0});
    auto& second = brawl.Make<Trap_ExplosionDamage>("traps/barrels", {3, 0, 0});
    auto& far = brawl.Make<Trap_ExplosionDamage>("traps/barrels", {12, 0, 0});
    const auto stands = [](const Trap& trap) { return trap.Object().Find("Barrels")->IsActive(); };
    brawl.Steps(2);
    first.Destruct();
    EXPECT_FALSE(stands(first));
    EXPECT_TRUE(stands(second));
    brawl.Run(0.5f);
    EXPECT_FALSE(stands(second));
    EXPECT_TRUE(stands(far));
    brawl.Run(6);
    EXPECT_FALSE(first.Object().IsActive());
}

TEST(Traps, DeepWaterKillsOnceAndTheCarRevivesBesideIt) {
    Brawl brawl;
    auto& car = brawl.PutPlayer({0, 0.1f, -4});
    TransformWrapper home(car.GetTransform());
    ReviveSystem revives(car, 1, &home);
    revives.Run();
    auto& point = brawl.Add<Body>("Point", {5, 0.1f, 5});
    point.SetKinematic(true);

    SceneObject& water = SceneObject::Create("Water");
    water.SetActive(false);
    auto& volume = water.Add<BoxCollider>();
    volume.SetSize({4, 0.3f, 4});
    volume.SetTrigger(true);
    water.Add<DeadTrigger>().PointPosPlayerAfterRevive = &point.GetTransform();
    water.SetActive(true);

    car.SetCanGo(true);
    EXPECT_TRUE(brawl.RunUntil([&] { return car.IsDeath(); }, 3));
    EXPECT_TRUE(revives.IsWaitForRevive());
    revives.TryRevive();
    EXPECT_LT(Distance(car.Position(), {5, 0.1f, 5}), 0.5f);
    EXPECT_EQ(revives.GetRevivePoint().Get(), &home);
}

TEST(Destructibles, ACocoonHatchesAnEnemyUnlessItIsRammed) {
    for (const bool isRammed : {false, true}) {
        SCOPED_TRACE(isRammed);
        Brawl brawl;
        auto& car = brawl.PutPlayer({0, 0.1f, -12});
        auto& enemies = *AbstractLevelController::AliensFactory;
        const Ref<Cocoon> cocoon = &brawl.Make<Cocoon>("Cocoon");
        cocoon->StartTransformToEnemy(Pool::Enemy::enemy_01_01);
        car.SetCanGo(isRammed);
        EXPECT_EQ(brawl.RunUntil([&] { return enemies.Count() == 1; }, 7), !isRammed);
        EXPECT_EQ(cocoon && !cocoon->IsDeath(), !isRammed);
        if (isRammed) continue;
        EXPECT_TRUE(enemies.GetAll().front()->Rigidbody()->IsKinematic()) << "a hatched enemy can't move at first";
        int kills = 0;
        Fight::onKill().Add(car, [&](const Fight::Kill&) { ++kills; });
        Cocoon& hit = *cocoon; // a destroyed cocoon exists until the end of the frame and can be hit again
        for (int i = 0; i < 2; ++i) hit.TakeDamage(&car, Contracts::Car::DamageType::Eat, 1);
        EXPECT_EQ(kills, 1);
        EXPECT_EQ(enemies.Count(), 0) << "the hatching enemy dies with its cocoon";
    }
}

TEST(Destructibles, BreakOnlyWhenHitFastEnough) {
    for (const auto& [speed, breaks] : std::initializer_list<std::pair<float, bool>>{{5, false}, {10, true}}) {
        SCOPED_TRACE(speed);
        Brawl brawl;
        auto& car = brawl.PutPlayer({0, 0.1f, -2.5f});
        SceneObject& post = SceneObject::Create("Post");
        post.SetLayer(21);
        post.SetActive(false);
        post.Add<BoxCollider>();
        auto& body = post.Add<Body>();
        body.SetKinematic(true);
        auto& breakable = post.Add<ObjectOnCollision>();
        breakable.RB = &body;
        post.SetActive(true);
        brawl.Steps(2);
        car.Rigidbody()->SetVelocity({0, 0, speed});
        car.Rigidbody()->SetDrag(0);
        brawl.Run(0.5f);
        EXPECT_EQ(!breakable.IsAlive(), breaks);
        EXPECT_EQ(body.IsKinematic(), !breaks);
    }
}

TEST(Destructibles, BreakWhenACarHitsThemAtFullSpeed) {
    for (const char* name : {"things/nest", "things/container", "things/alien_turret"}) {
        SCOPED_TRACE(name);
        Brawl brawl;
        auto& car = brawl.PutPlayer({0, 0.1f, -9});
        const Ref<SceneObject> object = &brawl.MakeObject(name);
        brawl.Run(0.2f);
        car.SetCanGo(true);
        EXPECT_TRUE(brawl.RunUntil([&] { return !object; }, 5));
        EXPECT_TRUE(brawl.RunUntil([&] { return car.Position().z > 8; }, 3)) << "the way is free";
    }
}

TEST(Traps, ARiversSprayIsRemovedWithItsLevel) {
    Play play("2_3");
    play.CountDown();
    Car_Enemy* enemy = AbstractLevelController::AliensFactory->CreateEnemyByType(Pool::Enemy::enemy_02_01, {-6, 0.1f, 1}, Quat::Euler(0, 90, 0));
    ASSERT_TRUE(enemy);
    const Transform& car = enemy->GetTransform(); // pooled, so it's reused in other levels
    const int before = car.ChildCount();
    ASSERT_TRUE(play.RunUntil([&] {
        enemy->Rigidbody()->SetVelocity({3, 0, 0});
        return car.ChildCount() > before;
    }));
    play.Open("flat");
    EXPECT_EQ(car.ChildCount(), before);
}

TEST(Trains, HaveTheWagonsOfTheirLevelAndDropTheirLoad) {
    Play play("2_4");
    play.CountDown();
    auto& train = *Scenes::FindFirst<CarCivilTrain>(Scenes::Which::All);
    ASSERT_EQ(train.Wagons().size(), 3u);
    for (const auto& wagon : train.Wagons()) EXPECT_FALSE(TeamsUtility::IsOpponent(Teams::Team_2, wagon->Team())) << "enemies would chase it forever";
    const Vec3 before = train.Position();
    play.Run(2);
    EXPECT_NEAR(Distance(train.Position(), before), 10, 1.5f);
    for (const auto& wagon : train.Wagons()) wagon->TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, 500);
    play.Run(1);
    EXPECT_NE(Scenes::FindFirst<GiftBoxCollectible>(Scenes::Which::All), nullptr); // one wagon always carries a gift box

    // The arrow and the magnet know about bonuses that were thrown out.
    const auto& known = Level_Controller::Instance()->Collectibles()->GetAllCollectible();
    const size_t count = known.size();
    Scenes::FindFirst<BonusCollectibles_Controller>()->SpawnBonus(before, Pool::Bonus::bonus_box_turbo, true);
    EXPECT_EQ(known.size(), count + 1);
}

TEST(Trains, CarryEachRequiredDropOnce) {
    Play play("2_4");
    play.CountDown();
    auto& drops = *Scenes::FindFirst<TrainDrop_Controller>();
    const auto& wagons = Scenes::FindFirst<CarCivilTrain>()->Wagons();
    std::vector<CivilWagonDrop*> pair;
    for (size_t i = 0; i < 2; ++i) pair.push_back(dynamic_cast<CivilWagonDrop*>(wagons[i].Get()));
    using Type = Contracts::TrainDrop_Controller::Type;
    for (int i = 0; i < 8; ++i) {
        drops.SetDrops({{Type::trap_exp, 1, true, 0, 10}, {Type::trap_exp, 1, true, 0, 20}});
        drops.GenerateDropInWagons(pair);
        for (auto* wagon : pair) drops.SpawnDropByWagon(*wagon);
    }
    const auto traps = Scenes::FindAll<Trap_ExplosionDamage>();
    EXPECT_EQ(std::ranges::count(traps, 10, &Trap_ExplosionDamage::Damage), 8);
    EXPECT_EQ(std::ranges::count(traps, 20, &Trap_ExplosionDamage::Damage), 8);
}

TEST(Trains, AWagonWithAHiddenGunBreaksTwice) {
    Play play("2_9");
    play.CountDown();
    for (const auto& wagon : Scenes::FindFirst<CarCivilTrain>(Scenes::Which::All)->Wagons()) {
        const Transform& piece = wagon->Object().GetInChildren<Scrap>()->GetTransform();
        const auto isBreaking = [&] {
            wagon->TakeDamage(nullptr, Contracts::Car::DamageType::Bomb, 500);
            return piece.LocalScale().x > 0 && Distance(piece.Position(), wagon->Position()) < 2;
        };
        EXPECT_TRUE(isBreaking());
        if (wagon->IsDeath()) continue;
        EXPECT_EQ(wagon->CurrentActorType(), ActorType::AlienWagon);
        play.Run(4); // until the first debris has shrunk to nothing
        EXPECT_TRUE(isBreaking());
        EXPECT_TRUE(wagon->IsDeath());
        return;
    }
    FAIL() << "no wagon carries a gun";
}

TEST(Destructibles, ThePlayerCanEatNests) {
    Brawl brawl;
    brawl.PutPlayer({0, 0.1f, -2.4f}); // stands in front of the nest
    const Ref<DestructObject> nest = &brawl.Make<DestructObject>("things/nest");
    brawl.Run(0.4f);
    EXPECT_TRUE(nest);
    brawl.Run(1);
    EXPECT_FALSE(nest);
}

TEST(Destructibles, OnlyThePlayersCarDoesTheMission) {
    for (const std::string thing : {"nest", "container"})
        for (const bool isPlayer : {false, true}) {
            Brawl brawl;
            const Ref<SceneObject> target = &brawl.MakeObject("things/" + thing);
            Car& car = isPlayer ? brawl.PutPlayer({0, 0.1f, -8}) : static_cast<Car&>(brawl.PutEnemy<Car_Enemy>("enemies/enemy_03_02", {0, 0.1f, -8}));
            const auto isDone = [&] { return !target || (target->Get<ObjectMoveToDestroy>() && target->Get<ObjectMoveToDestroy>()->IsDestroyed()); };
            const bool done = brawl.RunUntil(
                [&] {
                    car.SetCanGo(true);
                    return isDone();
                },
                4);
            EXPECT_EQ(done, isPlayer) << thing;
            EXPECT_GT(car.Position().z, -4) << thing;
            if (!isPlayer && target) EXPECT_LT(target->GetTransform().Position().Length(), 0.1f) << thing;
        }
}

TEST(Destructibles, ARingMarksWhereAContainerStood) {
    Brawl brawl;
    SceneObject& container = brawl.MakeObject("things/container");
    const SceneObject& ring = *container.Find("Place");
    brawl.Run(0.1f);
    const Vec3 place = container.GetTransform().Position();
    container.Get<Body>()->SetVelocity({10, 0, 0});
    while (Distance(container.GetTransform().Position(), place) < 1.3f) {
        ASSERT_TRUE(ring.IsActive());
        ASSERT_LT(Distance(ring.GetTransform().Position(), place), 0.01f) << "it doesn't tremble while the container is pushed";
        brawl.Frames(1);
    }
    brawl.Run(0.1f);
    EXPECT_FALSE(ring.IsActive()) << "the container has left its place";
}

TEST(Destructibles, DriversGoAroundNestsThatStillStand) {
    Brawl brawl;
    const Ref<SceneObject> nest = &brawl.MakeObject("things/nest");
    for (const float x : {-7.0f, 7.0f}) {
        auto& wall = brawl.Add<BoxCollider>("Wall", {x, 1, 0});
        wall.Object().SetLayer(Layers::Object);
        wall.SetSize({1, 2, 60});
    }
    brawl.Steps(1);
    Navigation::BakeScene(1u << Layers::Ground, 1u << Layers::Object);
    const auto nearest = [] {
        std::vector<Vec3> corners;
        EXPECT_EQ(Navigation::FindPath({0, 0, -10}, {0, 0, 10}, corners), Navigation::PathStatus::Complete);
        float best = 1e9f;
        for (size_t i = 1; i < corners.size(); ++i)
            for (const float part : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}) best = std::min(best, Lerp(corners[i - 1], corners[i], part).Flat().Length());
        return best;
    };
    EXPECT_GT(nearest(), 1.6f);
    nest->Get<DestructObject>()->Destruct();
    brawl.Steps(2);
    EXPECT_LT(nearest(), 0.5f);
}

TEST(Destructibles, ConesFlyOffAndDontStopACar) {
    const float freeDistance = DriveThrough("").distance;
    Brawl brawl;
    auto& car = brawl.PutPlayer({0.3f, 0.1f, -8});
    const Ref<SceneObject> cone = &brawl.MakeObject("things/loose");
    car.SetCanGo(true);
    EXPECT_TRUE(brawl.RunUntil([&] { return cone->GetTransform().Position().Length() > 1.5f; }, 3));
    brawl.Run(5 - 1.5f);
    EXPECT_FALSE(cone);
    brawl.Run(1.5f);
    EXPECT_GT(car.Position().z + 8, 0.97f * freeDistance);
}

TEST(Destructibles, ObjectsThatThePlayerBreaksCountForWeeklyMissions) {
    Play play("1_4");
    play.CountDown();
    struct Count : Tracked {
        float broken = 0;
    } count;
    ServiceHooks::Get().onWeeklyAction.Add(count, [&](auto type, float value) {
        if (type == Contracts::WeeklyMissions_Manager::Type::DestroyObstacles) count.broken += value;
    });
    auto props = Scenes::FindAll<BreakableProp>();
    ASSERT_GE(props.size(), 3u);
    const auto blast = [&](size_t i, Teams team) { Blast{props[i]->GetTransform().Position(), 0.1f, 0, 0.1f, team}.GoOff(); };
    blast(0, Teams::Team_2);
    EXPECT_EQ(count.broken, 0);
    blast(1, Teams::Team_1);
    EXPECT_EQ(count.broken, 1);
    Level_Controller::Instance()->Player()->SetPosition(props[2]->GetTransform().Position() - Vec3{0, 0, 0.5f});
    Level_Controller::Instance()->Player()->Rigidbody()->SetVelocity({0, 0, 8});
    play.Run(0.1f);
    EXPECT_GE(count.broken, 2);
}

TEST(Destructibles, ANestLeavesAStainUnlessItsParentIsDestroyed) {
    Brawl brawl;
    SceneObject& place = SceneObject::Create("Place");
    const auto stains = [] {
        int count = 0;
        Scenes::Walk([&](SceneObject& object) {
            count += object.Name() == "Stain";
            return true;
        });
        return count;
    };
    Ref<DestructObject> nests[2];
    for (auto& nest : nests) {
        nest = &brawl.Make<DestructObject>("things/nest");
        nest->GetTransform().SetParent(&place.GetTransform());
    }
    brawl.Steps(2);
    nests[0]->Destruct();
    EXPECT_EQ(stains(), 1);
    brawl.Steps(2);
    EXPECT_FALSE(nests[0]);
    place.Destroy();
    EXPECT_EQ(stains(), 0);
}
