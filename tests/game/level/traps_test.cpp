#include "game/level/destructibles/cocoon.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/traps/damage_zones.h"
#include "game/level/traps/explosive_trap.h"
#include "game/actors/revive_system.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

TEST(Traps, EachDoesItsOwnHarmToACarThatDrivesThrough) {
    struct Case {
        const char* trap;
        float least, most;      // damage
        bool isThrown;          // into the air
        float slowest, fastest; // way in 5 s; a free car makes 41
    };
    for (const Case& each : std::initializer_list<Case>{{"press", 3, 60, false, 25, 41.5f},
                                                        {"teeth", 30, 30, false, 10, 25},
                                                        {"spikes", 20, 20, false, 35, 41.5f},
                                                        {"saw", 12, 60, false, 20, 41.5f},
                                                        {"magnet", 0, 0, false, 0, 10},
                                                        {"trampoline", 0, 0, true, 20, 35},
                                                        {"springboard", 0, 0, false, 42, 50},
                                                        {"geyser", 12, 12, true, 15, 35},
                                                        {"fire", 8, 20, false, 35, 41.5f},
                                                        {"drop", 6, 60, false, 25, 41.5f},
                                                        {"poison", 3, 15, false, 35, 41.5f},
                                                        {"barrels", 20, 50, false, 25, 45}}) {
        SCOPED_TRACE(each.trap);
        Brawl brawl;
        auto& car = brawl.PutPlayer({0.3f, 0.1f, -8});
        brawl.Make<Trap>(std::string("traps/") + each.trap);
        car.SetCanGo(true);
        float high = 0;
        for (int i = 0; i < 50; ++i) {
            brawl.Run(0.1f);
            high = std::max(high, car.Position().y);
        }
        const float damage = car.MaxHP() - car.CurrentHP(), way = car.Position().z + 8;
        EXPECT_GE(damage, each.least - 0.1f);
        EXPECT_LE(damage, each.most + 0.1f);
        EXPECT_EQ(high > 1.2f, each.isThrown) << high;
        EXPECT_GT(way, each.slowest);
        EXPECT_LT(way, each.fastest);
        EXPECT_GT(car.GetTransform().Up().y, 0.8f);
        EXPECT_FALSE(car.Rigidbody()->IsKinematic());
    }
}

TEST(Traps, TheWreckingBallSwingsAndKnocksAside) {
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

TEST(Traps, PoisonDriesUpOnlyWhenItWasTold) {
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
}

TEST(Traps, BarrelsGoOffOneAfterTheOther) {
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

TEST(Traps, DeepWaterKillsOnceAndGivesBackBesideIt) {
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
