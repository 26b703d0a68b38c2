#include "engine/sound/sound.h"
#include "game/level/destructibles/alien_turret.h"
#include "game/weapons/bullet.h"
#include "game/weapons/gun_rotate_platform.h"
#include "game/weapons/turrets_system.h"
#include "tests/game/actors/brawl.h"
#include "tests/game/weapons/range.h"

#include <gtest/gtest.h>

namespace {
using DamageType = Contracts::Car::DamageType;

Gun_Controller& MakeGun(ShootingRange& range, Vec3 position) {
    auto& gun = range.Add<Gun_Controller>("Gun", position);
    gun.Init(Teams::Team_1, Pool::BulletType::bulletType2, 1, 10, 20);
    return gun;
}
}

TEST(Guns, HurtOpponentsInRangeAndCreditTheKill) {
    ShootingRange range;
    Dummy &prey = range.Put("Prey", {0, 0.5f, 15}), &friendly = range.Put("Friend", {0, 0.5f, 8}, Teams::Team_1);
    auto& gun = MakeGun(range, {0, 0.5f, 0});
    std::vector<std::string> kills;
    Dummy& owner = range.Put("Owner", {0, 0.5f, -5}, Teams::Team_1);
    gun.weapon.owner = &owner;
    Fight::onKill().Add(range, [&](const Fight::Kill& kill) {
        if (kill.hit.weapon.owner == &owner) kills.push_back(dynamic_cast<Dummy&>(kill.victim).Name());
    });
    gun.SetTarget(&prey, 20.1f);
    gun.Activate(true);
    range.Run(2);
    EXPECT_EQ(prey.CurrentHP(), 100); // out of reach
    gun.SetTarget(&prey, 20);
    range.Run(1.5f);
    EXPECT_EQ(prey.CurrentHP(), 100); // a friend is in the way
    EXPECT_EQ(friendly.CurrentHP(), 100);
    friendly.Object().Destroy();
    range.Run(3.2f);
    EXPECT_NEAR(prey.CurrentHP(), 70, 0.1f); // one shot per second
    prey.hp.SetCurrent(5);
    range.Run(1.2f);
    EXPECT_TRUE(prey.IsDeath());
    EXPECT_EQ(kills, std::vector<std::string>{"Prey"});
    prey.Get<BoxCollider>()->SetEnabled(false);
    Dummy& behind = range.Put("Behind", {0, 0.5f, 18});
    range.Run(2);
    EXPECT_EQ(behind.CurrentHP(), 100) << "guns don't shoot at wrecks";
    behind.Object().Destroy();
    const Fight::Hold rest({.stopsPlay = true});
    Dummy& next = range.Put("Next", {0, 0.5f, 15});
    gun.SetTarget(&next, 10);
    range.Run(2);
    EXPECT_EQ(next.CurrentHP(), 100);
}

TEST(Guns, OnlyTheShooterIsCreditedWithABulletsKill) {
    ShootingRange range;
    Dummy& prey = range.Put("Prey", {0, 0.5f, 15});
    Gun_Controller* guns[] = {&MakeGun(range, {0, 0.5f, 0}), &MakeGun(range, {0, 0.5f, 0})};
    int kills[2] = {};
    for (int i = 0; i < 2; ++i) guns[i]->weapon.owner = &range.Put("Owner", {float(i), 0.5f, -5}, Teams::Team_1);
    Fight::onKill().Add(range, [&](const Fight::Kill& kill) {
        for (int i = 0; i < 2; ++i) kills[i] += kill.hit.weapon.owner == guns[i]->weapon.owner;
    });
    for (Gun_Controller* gun : guns) {
        gun->Shoot();
        if (gun == guns[0]) PoolV2::FreeAll(); // the level ends while the bullet flies
    }
    prey.hp.SetCurrent(5);
    range.Run(0.5f);
    EXPECT_TRUE(prey.IsDeath());
    EXPECT_EQ(kills[0], 0);
    EXPECT_EQ(kills[1], 1);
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

TEST(Guns, AWreckMakesNoReloadSound) {
    for (const bool isWrecked : {false, true}) {
        ShootingRange range;
        auto& gun = MakeGun(range, {0, 5, 0});
        gun.SetTarget(&range.Put("Prey", {0, 0.5f, 15}), 1);
        gun.ReloadAnimation_Sec = 0.3f;
        gun.soundReload = "event:/Weapons/Guns/reload";
        gun.Activate(true);
        range.Run(0.5f); // after the first shot
        gun.Activate(!isWrecked);
        Sound::TakePlayed();
        range.Run(1.2f);
        EXPECT_EQ(std::ranges::count(Sound::TakePlayed(), gun.soundReload) > 0, !isWrecked);
    }
}

TEST(Guns, ABulletReportsItsEndOnce) {
    for (const bool isFree : {false, true}) {
        ShootingRange range;
        if (!isFree)
            for (const float z : {8.0f, 8.1f}) range.Put("Friend", {0, 0.5f, z}, Teams::Team_1);
        std::vector<float> ends;
        auto* bullet = PoolV2::Spawn<Bullet>(Pool::BulletType::bulletType2, {{0, 0.5f, 0}});
        bullet->Init(Teams::Team_1, nullptr, 10, {}, [&](Vec3 point) { ends.push_back(point.z); });
        range.Run(1);
        ASSERT_EQ(ends.size(), 1u) << isFree;
        EXPECT_NEAR(ends.front(), isFree ? 36 : 7.6f, 0.1f);
    }
}

TEST(Guns, ABulletHitsAsFarAsItFlies) {
    ShootingRange range;
    Dummy& prey = range.Put("Prey", {0, 0.5f, 36}); // reached only in the bullet's last step
    PoolV2::Spawn<Bullet>(Pool::BulletType::bulletType2, {{0, 0.5f, 0}})->Init(Teams::Team_1, nullptr, 10);
    range.Run(1);
    EXPECT_EQ(prey.CurrentHP(), 90);
}

TEST(Guns, HomingRocketsTurnToTheirTargetAndExplode) {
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

TEST(Guns, PlatformsTurnToTheNearestEnemyAndBack) {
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

TEST(Guns, ATurretHitsAtEveryHeadingAndOnASlope) {
    struct Case {
        float heading, slope, around, away; // car's heading and slope, enemy's direction (all in degrees), enemy's distance
    };
    std::vector<Case> cases = {{0, 12, 0, 8}, {90, -12, 0, 8}, {0, 0, 0, 3.5f}, {0, 0, 180, 15}};
    for (int i = 0; i < 8; ++i) cases.push_back({float(i) * 45, 0, 0, 8});
    for (const Case& each : cases) {
        SCOPED_TRACE(Format("heading {}, slope {}, foe at {}, {} away", each.heading, each.slope, each.around, each.away));
        Brawl brawl;
        auto& car = brawl.PutPlayer({0, 0.1f, 0}, each.heading);
        const Vec3 at = Quat::Euler(0, each.heading + each.around, 0) * Vec3{0, 0.1f, each.away};
        auto& foe = brawl.PutEnemy<Car_Enemy>("enemies/enemy_03_03", at, each.heading + 70);
        foe.SetDriveController(std::make_shared<DriveDontDoAnyThink>());
        for (Car* held : std::initializer_list<Car*>{&car, &foe}) held->Rigidbody()->SetKinematic(true);
        car.GetTransform().SetRotation(Quat::Euler(each.slope, each.heading, 0));
        car.ReInitEquipments(BasePlayerModel(std::make_shared<BaseCarData>(1, 1), Teams::Team_1));
        auto* turrets = car.System<TurretsEquipmentSystem>();
        ASSERT_TRUE(turrets);
        turrets->Apply({std::make_shared<EquipmentSlot>(0, EquipmentType::Turret, true, EquipmentData{EquipmentType::Turret, 2, 1})}, Teams::Team_1);
        brawl.Run(4);
        EXPECT_LT(foe.Car::CurrentHP(), foe.MaxHP());
    }
}

TEST(Guns, AReusedInvaderShootsOnlyWhenThePlayerIsNear) {
    Brawl brawl;
    brawl.PutPlayer({0, 0.1f, 0});
    const auto countShots = [&](float away) {
        auto* invader = PoolV2::Spawn<Car_Enemy>(Pool::Enemy::enemy_02_03, {{0, 0.1f, away}});
        invader->Init(true);
        invader->Rigidbody()->SetKinematic(true);
        Sound::TakePlayed();
        brawl.Run(6);
        invader->Object().SetActive(false);
        return std::ranges::count(Sound::TakePlayed(), "event:/Weapons/Guns/gun_alien");
    };
    EXPECT_GT(countShots(8), 0);
    EXPECT_EQ(countShots(60), 0);
}

TEST(Guns, AlienTurretsHitWithEveryShotFromAllSides) {
    for (const float away : {4.0f, 8.0f, 13.0f})
        for (const float side : {0.0f, 90.0f, 200.0f, 300.0f}) {
            SCOPED_TRACE(Format("{} away, at {}", away, side));
            Brawl brawl;
            auto& car = brawl.PutPlayer({0, 0.1f, 0}, 30);
            brawl.Make<AlienTurret>("things/alien_turret", Quat::Euler(0, side, 0) * Vec3{0, 0, away}, side + 50);
            int hits = 0;
            car.onTakeDamage().Add(car, [&](IActor*, DamageType, float) { ++hits; });
            brawl.Run(9); // the turret needs three seconds to wake up, then shoots every two seconds
            EXPECT_EQ(hits, 3);
        }
}
