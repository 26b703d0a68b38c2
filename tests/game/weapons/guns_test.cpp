#include "game/weapons/bullet.h"
#include "game/weapons/gun_rotate_platform.h"
#include "tests/game/weapons/range.h"

#include <gtest/gtest.h>

namespace {
Gun_Controller& MakeGun(ShootingRange& range, Vec3 position) {
    auto& gun = range.Add<Gun_Controller>("Gun", position);
    gun.Init(Teams::Team_1, Pool::BulletType::bulletType2, 1, 10, 20);
    return gun;
}
}

TEST(Guns, HurtOpponentsInReachAndCreditTheKill) {
    ShootingRange range;
    Dummy &prey = range.Put("Prey", {0, 0.5f, 15}), &friendly = range.Put("Friend", {0, 0.5f, 8}, Teams::Team_1);
    auto& gun = MakeGun(range, {0, 0.5f, 0});
    std::vector<std::string> kills;
    gun.onKill.Add(gun, [&](IActor& victim) { kills.push_back(dynamic_cast<Dummy&>(victim).Name()); });
    gun.SetTarget(&prey, 20.1f);
    gun.Activate(true);
    range.Run(2);
    EXPECT_EQ(prey.CurrentHP(), 100); // out of reach
    gun.SetDistToTarget(20);
    range.Run(1.5f);
    EXPECT_EQ(prey.CurrentHP(), 100); // somebody stands in the way
    EXPECT_EQ(friendly.CurrentHP(), 100);
    friendly.Object().Destroy();
    range.Run(3.2f);
    EXPECT_NEAR(prey.CurrentHP(), 70, 0.1f); // one shot a second
    prey.hp.SetCurrent(5);
    range.Run(1.2f);
    EXPECT_TRUE(prey.IsDeath());
    EXPECT_EQ(kills, std::vector<std::string>{"Prey"});
    const Fight::Hold rest({.play = true});
    Dummy& next = range.Put("Next", {0, 0.5f, 15});
    gun.SetTarget(&next, 10);
    range.Run(2);
    EXPECT_EQ(next.CurrentHP(), 100);
}

TEST(Guns, FireVolleysAndFans) {
    ShootingRange range;
    auto& gun = MakeGun(range, {0, 5, 0});
    gun.SetTarget(&range.Put("Prey", {0, 0.5f, 15}), 1);
    gun.LineBullets = 3;
    gun.TimeInLineToNext = 0.1f;
    gun.BulletsNum = 5;
    gun.BulletsRotate = 10;
    gun.Activate(true);
    range.Run(0.3f);
    std::vector<int> angles;
    for (const auto* bullet : Scenes::FindAll<Bullet>()) angles.push_back(int(std::lround(WrapAngle(bullet->GetTransform().EulerAngles().y))));
    EXPECT_EQ(angles, (std::vector<int>{0, 10, -10, 20, -20}));
    range.Run(0.25f);
    EXPECT_EQ(Scenes::FindAll<Bullet>().size(), 15u);
    range.Run(1.1f);
    EXPECT_EQ(Scenes::FindAll<Bullet>().size(), 5u); // the next volley has begun, the old one is gone
}

TEST(Guns, HomingRocketsTurnAndBlast) {
    ShootingRange range;
    Dummy& prey = range.Put("Prey", {8, 0.5f, 12});
    auto* rocket = PoolV2::Get<Bullet>(Pool::BulletType::Bullet_Gun_05);
    ASSERT_TRUE(rocket);
    rocket->GetTransform().SetPose({{0, 0.5f, 0}, {}});
    rocket->Object().SetActive(true);
    rocket->Init(Teams::Team_1, &prey, 20);
    range.Run(1);
    EXPECT_EQ(prey.CurrentHP(), 80);
    EXPECT_FALSE(rocket->Object().IsActive());
    EXPECT_FALSE(rocket->IsUsing());
}

TEST(Guns, PlatformsTurnToTheNearestFoeAndBack) {
    ShootingRange range;
    auto& platform = range.Add<Gun_RotatePlatform>("Platform", {0, 1, 0});
    SceneObject& top = SceneObject::Create("Top", &platform.GetTransform());
    SceneObject& gunObject = SceneObject::Create("Gun", &top.GetTransform());
    auto& gun = gunObject.Add<Gun_Controller>();
    gun.Init(Teams::Team_1, Pool::BulletType::bulletType2, 0.5f, 10, 20);
    platform.RotatePlatform = &top.GetTransform();
    platform.RotatePlatform_Sector = 1;
    platform.Guns.push_back({1, &top.GetTransform(), &gun});
    platform.Init(Teams::Team_1);
    range.Put("Far", {15, 1, 5});
    Dummy& near = range.Put("Near", {-8, 1, 2});
    range.Put("Civil", {0, 1, 3}).type = ActorType::Civil;
    platform.Refresh();
    range.Run(5);
    EXPECT_LT(near.CurrentHP(), 100);
    EXPECT_EQ(platform.Target.Get(), static_cast<IActor*>(&near));
    EXPECT_NEAR(Angle(top.GetTransform().Forward(), near.Position() - platform.GetTransform().Position()), 0, 3);
    for (const auto& each : range.GetActors()) dynamic_cast<Dummy&>(*each).Object().SetActive(false);
    range.Run(8);
    EXPECT_NEAR(Angle(top.GetTransform().Forward(), Vec3::Forward()), 0, 3);
}
