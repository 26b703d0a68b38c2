#include "engine/core/random.h"
#include "game/data/config/levels.h"
#include "game/debug/driver.h"
#include "game/level/level_controller.h"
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
        RunUntil([] { return Fight::IsGamePlay(); }, 20);
        Player().HP_StartPoints = 100000;
        Player().AddMedkitHp(100000);
        Player().onTakeDamage().Add(*this, [this](IActor*, DamageType type, float) { hurtBy.insert(type); });
        for (Car_Enemy* guard : AbstractLevelController::AliensFactory->GetAll()) Kill(*guard);
        for (Car_Civil* civil : AbstractLevelController::CivilFactory->GetAll()) civil->Object().Destroy(); // or others hatch from them
    }
    ~Hunt() { _level = _before; }

    Car_Player& Player() { return *Level_Controller::Instance()->Player(); }
    void Kill(Car_Enemy& enemy) { enemy.TakeDamage(&Player(), DamageType::Bullet, 100000); }
    bool DriveUntil(const std::function<bool()>& condition, float seconds) {
        return RunUntil(
            [&] {
                _driver.Drive(Player());
                return condition();
            },
            seconds);
    }
    /// The next one that comes; null when none does.
    Car_Enemy* Wait() {
        Car_Enemy* found = nullptr;
        DriveUntil(
            [&] {
                for (Car_Enemy* enemy : AbstractLevelController::AliensFactory->GetAll())
                    if (enemy->IsActive() && !enemy->IsDeath()) found = enemy;
                return found != nullptr;
            },
            15);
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
        for (const char* time : {"first", "second"}) {
            Car_Enemy* enemy = hunt.Wait();
            ASSERT_TRUE(enemy) << time;
            EXPECT_EQ(enemy->Name(), EnumName(kind));
            EXPECT_TRUE(id == 0 || id == enemy->Object().Id()) << "it comes from its pool";
            id = enemy->Object().Id();
            EXPECT_TRUE(hunt.DriveUntil([&] { return hasDoneIt(hunt, *enemy); }, 60)) << time;
            enemy->DeathDelay_Sec = 0; // free again before the next one comes
            hunt.Kill(*enemy);
        }
    }
}

TEST(EnemyKinds, SomeWearAGun) {
    for (const bool isHaveGun : {true, false}) {
        Hunt hunt({Pool::Enemy::enemy_02_03, 100, isHaveGun});
        Car_Enemy* enemy = hunt.Wait();
        ASSERT_TRUE(enemy);
        EXPECT_EQ(enemy->TopGunPlatform->Object().IsActive(), isHaveGun);
        EXPECT_EQ(hunt.DriveUntil([&] { return hunt.hurtBy.contains(DamageType::Bullet); }, 20), isHaveGun);
    }
}
