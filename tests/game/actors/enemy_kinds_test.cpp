#include "engine/core/random.h"
#include "game/bots/driver.h"
#include "game/data/config/levels.h"
#include "game/level/destructibles/alien_turret.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/level/traps/damage_zones.h"
#include "game/weapons/gun_rotate_platform.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <set>

namespace {
using DamageType = Contracts::Car::DamageType;
using Wave = LevelsConfig::LevelClass::Wave;

/// A real level with only one kind of enemy, one car at a time, and a simulated player at the wheel.
class Hunt : public Play, public Tracked {
public:
    explicit Hunt(Wave::Enemy kind) : _level(*LevelsConfig::Instance().GetLevelInfo(2, 9)), _before(_level) {
        _level.Waves.assign(1, {});
        _level.Waves[0].SecToStartWave = _level.Waves[0].EnemyCount = 1;
        _level.Waves[0].PointIndex = -1;
        _level.Waves[0].Enemies = {kind};
        _level.MaxEnemyOnLevel = 1;
        _level.LevelMission.TargetCount = 1000;
        Open("2_9");
        Random::Seed(1);
        CountDown();
        Player().HP_StartPoints = 100000;
        Player().AddMedkitHp(100000);
        Player().onTakeDamage().Add(*this, [this](IActor* attacker, DamageType type, float) {
            if (!attacker || dynamic_cast<Car_Enemy*>(attacker)) hurtBy.insert(type); // ignores damage from barrels
        });
        for (Car_Enemy* guard : AbstractLevelController::AliensFactory->GetAll()) Kill(*guard);
        for (Car_Civil* civil : AbstractLevelController::CivilFactory->GetAll()) civil->Object().Destroy(); // they may hatch enemies
        for (AlienTurret* turret : Scenes::FindAll<AlienTurret>()) turret->Object().Destroy();
    }
    ~Hunt() { _level = _before; }

    Car_Player& Player() { return *Level_Controller::Instance()->Player(); }
    void Kill(Car_Enemy& enemy) {
        enemy.DeathDelay_Sec = 0; // back in its pool before the next enemy comes
        enemy.TakeDamage(&Player(), DamageType::Bullet, 100000);
    }
    bool DriveUntil(const std::function<bool()>& condition, float seconds) {
        return RunUntil(
            [&] {
                _driver.Drive(Player());
                return condition();
            },
            seconds);
    }
    /// Returns the next enemy or, if `id` isn't 0, the one with this object id. Null if it doesn't come in time.
    Car_Enemy* Wait(int id) {
        Car_Enemy* found = nullptr;
        DriveUntil(
            [&] {
                for (Car_Enemy* enemy : AbstractLevelController::AliensFactory->GetAll())
                    if (!enemy->IsActive() || enemy->IsDeath()) continue;
                    else if (id == 0 || id == enemy->Object().Id()) found = enemy;
                    else Kill(*enemy);
                return found != nullptr;
            },
            20);
        hurtBy.clear();
        return found;
    }

    std::set<DamageType> hurtBy;

private:
    LevelsConfig::LevelClass& _level;
    const LevelsConfig::LevelClass _before;
    Driver _driver{{.bombs = false}};
    const Fight::Hold _noClock{{.stopsClock = true}};
};

class EachEnemyKind : public testing::TestWithParam<Pool::Enemy> {
protected:
    static bool HasAttacked(Hunt& hunt, const Car_Enemy& enemy) {
        switch (GetParam()) {
        case Pool::Enemy::Car_Enemy_Accelerator: return enemy.Rigidbody()->Velocity().Length() > 9.5f;
        case Pool::Enemy::Car_Enemy_Alternator: return hunt.Player().IsShocked();
        case Pool::Enemy::Car_Enemy_Acid: return hunt.hurtBy.contains(DamageType::Eat);
        case Pool::Enemy::Car_Enemy_Ash: return hunt.hurtBy.contains(DamageType::Flame);
        default: return hunt.hurtBy.contains(DamageType::Bomb); // catapults
        }
    }
};
}

TEST_P(EachEnemyKind, UsesItsSpecialAttackAndAgainWhenReused) {
    Hunt hunt({GetParam(), 100, false});
    int id = 0;
    for (const char* time : {"new", "from its pool"}) {
        Car_Enemy* enemy = hunt.Wait(id);
        ASSERT_TRUE(enemy) << time;
        EXPECT_EQ(enemy->Name(), EnumName(GetParam()));
        id = enemy->Object().Id();
        EXPECT_TRUE(hunt.DriveUntil([&] { return HasAttacked(hunt, *enemy); }, 600)) << time; // most bombs miss a moving car
        hunt.Kill(*enemy);
        hunt.DriveUntil([] { return false; }, 4); // until all fires are out
    }
}
INSTANTIATE_TEST_SUITE_P(, EachEnemyKind,
                         testing::Values(Pool::Enemy::Car_Enemy_Accelerator, Pool::Enemy::Car_Enemy_Acid, Pool::Enemy::Car_Enemy_Alternator,
                                         Pool::Enemy::Car_Enemy_Ash, Pool::Enemy::Car_Enemy_Catapult_01, Pool::Enemy::Car_Enemy_Catapult_02,
                                         Pool::Enemy::Car_Enemy_Catapult_03),
                         [](const auto& kind) { return EnumName(kind.param); });

TEST(EnemyKinds, OnlyEnemiesWithAGunShoot) {
    for (const bool isHaveGun : {true, false}) {
        Hunt hunt({Pool::Enemy::enemy_02_03, 100, isHaveGun});
        Car_Enemy* enemy = hunt.Wait(0);
        ASSERT_TRUE(enemy);
        EXPECT_EQ(enemy->TopGunPlatform->Object().IsActive(), isHaveGun);
        EXPECT_EQ(hunt.DriveUntil([&] { return hunt.hurtBy.contains(DamageType::Bullet); }, 60), isHaveGun); // guns may miss for 30 s
    }
}

TEST(EnemyKinds, ADripperLeavesAPoisonPuddleWhenKilled) {
    Hunt hunt({Pool::Enemy::Car_Enemy_Acid, 100, false});
    Car_Enemy* enemy = hunt.Wait(0);
    ASSERT_TRUE(enemy);
    const Vec3 position = enemy->Position();
    hunt.Kill(*enemy);
    EXPECT_TRUE(
        std::ranges::any_of(Scenes::FindAll<TrapPoison>(), [&](auto* puddle) { return Distance(puddle->GetTransform().Position(), position) < 1; }));
    hunt.Player().SetPosition(position);
    EXPECT_TRUE(hunt.RunUntil([&] { return hunt.hurtBy.contains(DamageType::Undefine); }, 1));
    EXPECT_TRUE(hunt.RunUntil([&] { return Scenes::FindAll<TrapPoison>().empty(); }, 10)) << "the puddle dries up";
}
