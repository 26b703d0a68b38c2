#include "engine/core/random.h"
#include "game/data/config/levels.h"
#include "game/debug/driver.h"
#include "game/level/level_controller.h"
#include "game/level/traps/damage_zones.h"
#include "game/weapons/gun_rotate_platform.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <set>

namespace {
using DamageType = Contracts::Car::DamageType;
using Wave = LevelsConfig::LevelClass::Wave;

/// A real level to which only one kind comes, one car at a time, while somebody drives as a player would.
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
            if (!attacker || dynamic_cast<Car_Enemy*>(attacker)) hurtBy.insert(type); // not by barrels
        });
        for (Car_Enemy* guard : AbstractLevelController::AliensFactory->GetAll()) Kill(*guard);
        for (Car_Civil* civil : AbstractLevelController::CivilFactory->GetAll()) civil->Object().Destroy(); // or others hatch from them
    }
    ~Hunt() { _level = _before; }

    Car_Player& Player() { return *Level_Controller::Instance()->Player(); }
    void Kill(Car_Enemy& enemy) {
        enemy.DeathDelay_Sec = 0; // free again before the next one comes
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
    /// The next one that comes, or the one of this id when it comes again; null when it doesn't.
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
    const Fight::Hold _noClock{{.freezeTime = true}};
};
}

TEST(EnemyKinds, DoWhatTheyAreThereForAndDoItAgain) {
    const auto isHurtBy = [](DamageType type) { return [type](Hunt& hunt, Car_Enemy&) { return hunt.hurtBy.contains(type); }; };
    const auto runs = [](Hunt&, Car_Enemy& enemy) { return enemy.Rigidbody()->Velocity().Length() > 9.5f; };
    const auto shocks = [](Hunt& hunt, Car_Enemy&) { return hunt.Player().IsShocked(); };
    const std::pair<Pool::Enemy, std::function<bool(Hunt&, Car_Enemy&)>> table[] = {
        {Pool::Enemy::Car_Enemy_Accelerator, runs},
        {Pool::Enemy::Car_Enemy_Acid, isHurtBy(DamageType::Eat)},
        {Pool::Enemy::Car_Enemy_Alternator, shocks},
        {Pool::Enemy::Car_Enemy_Ash, isHurtBy(DamageType::Flame)},
        {Pool::Enemy::Car_Enemy_Catapult_01, isHurtBy(DamageType::Bomb)},
        {Pool::Enemy::Car_Enemy_Catapult_02, isHurtBy(DamageType::Bomb)},
        {Pool::Enemy::Car_Enemy_Catapult_03, isHurtBy(DamageType::Bomb)},
    };
    for (const auto& [kind, hasDoneIt] : table) {
        SCOPED_TRACE(EnumName(kind));
        Hunt hunt({kind, 100, false});
        int id = 0;
        for (const char* time : {"new", "from its pool"}) {
            Car_Enemy* enemy = hunt.Wait(id);
            ASSERT_TRUE(enemy) << time;
            EXPECT_EQ(enemy->Name(), EnumName(kind));
            id = enemy->Object().Id();
            EXPECT_TRUE(hunt.DriveUntil([&] { return hasDoneIt(hunt, *enemy); }, 180)) << time;
            hunt.Kill(*enemy);
            hunt.DriveUntil([] { return false; }, 4); // until nothing burns any more
        }
    }
}

TEST(EnemyKinds, SomeWearAGun) {
    for (const bool isHaveGun : {true, false}) {
        Hunt hunt({Pool::Enemy::enemy_02_03, 100, isHaveGun});
        Car_Enemy* enemy = hunt.Wait(0);
        ASSERT_TRUE(enemy);
        EXPECT_EQ(enemy->TopGunPlatform->Object().IsActive(), isHaveGun);
        EXPECT_EQ(hunt.DriveUntil([&] { return hunt.hurtBy.contains(DamageType::Bullet); }, 20), isHaveGun);
    }
}

TEST(EnemyKinds, ADripperLeavesAPuddle) {
    Hunt hunt({Pool::Enemy::Car_Enemy_Acid, 100, false});
    Car_Enemy* enemy = hunt.Wait(0);
    ASSERT_TRUE(enemy);
    const Vec3 place = enemy->Position();
    hunt.Kill(*enemy);
    EXPECT_TRUE(
        std::ranges::any_of(Scenes::FindAll<TrapPoison>(), [&](auto* puddle) { return Distance(puddle->GetTransform().Position(), place) < 1; }));
    hunt.Player().SetPosition(place);
    EXPECT_TRUE(hunt.RunUntil([&] { return hunt.hurtBy.contains(DamageType::Undefine); }, 1));
    EXPECT_TRUE(hunt.RunUntil([&] { return Scenes::FindAll<TrapPoison>().empty(); }, 10)) << "it dries up";
}
