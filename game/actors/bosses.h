#pragma once

#include "game/actors/car_enemy.h"
#include "game/actors/wagons.h"
#include "game/contracts/pool_keys.h"

class SoundEmitter;

class BossSigns;
class Gun_Controller;
class Gun_RotatePlatform;

/// The last enemy of a level. Has its own music while it is alive.
class AbstractCarBoss : public Car_Enemy {
public:
    bool GetDmgByType(const Hit& hit) override;
    void KillCompletely() override;
    void SetEndGame() override;
    FIELDS_OF(Car_Enemy, Music, Signs)

protected:
    void OnEnabled() override;
    /// Called when the boss dies or the level ends: stops its music and its attacks.
    virtual void GiveUp();

    Ref<BossSigns> Signs;

private:
    Ref<SoundEmitter> Music;
};

/// A big enemy. Its only special strike is the `BossLeap` in its template.
class CarBossRaider : public AbstractCarBoss {
public:
    FIELDS_OF(AbstractCarBoss)
};

/// Shoots with its tail. Its bullets leave a puddle of poison where they land.
class CarBossScorpion : public AbstractCarBoss {
public:
    void ActivateGun();
    void DeActivateGun();

    FIELDS_OF(AbstractCarBoss, _gun, _bulletType, _shootingRateSec, _damage, _shootingRadius, _trapType, _predictionForwardMultyplay,
              _minDistanceToPredictionTargetPos, _maxAngleRotateGum)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void GiveUp() override;

private:
    Routine Begin();
    Routine AimLogic();
    Vec3 FindAim() const;
    void OnBulletLanded(Vec3 point);

    Ref<Gun_Controller> _gun;
    Pool::BulletType _bulletType = Pool::BulletType::BulletGunBossScorpion;
    float _shootingRateSec = 2, _damage = 22.8f, _shootingRadius = 20;
    Pool::Trap _trapType = Pool::Trap::poison;
    float _predictionForwardMultyplay = 10, _minDistanceToPredictionTargetPos = 10;
    float _maxAngleRotateGum = 45; // the boss aims only at targets within this many degrees of straight ahead
    bool _isGunActivated = false;
};

/// Spawns minions, and bursts into a swarm of them when it dies.
class CarBossSpider : public AbstractCarBoss {
public:
    void KillCompletely() override;

    FIELDS_OF(AbstractCarBoss, generateEnemyType, pointGenerateEnemy, timeToGenerateEnemy, timeToGenerateEnemyPerSpawn, minEnemyPerSpawn,
              maxEnemyPerSpawn, countEnemiesSpawnAfterDeadBoss, timeToGenerateEnemyPerSpawn_AfterDeadBoss, MinAngleX, MaxAngleX,
              ExplosionEnemiesForce)

protected:
    void OnEnabled() override;

private:
    Car_Enemy* SpawnEnemy();
    Pose FindBirthplace() const;
    Routine Breed();
    Routine BurstIntoMinions();

    Pool::Enemy generateEnemyType = Pool::Enemy::enemy_01_01_minion;
    Ref<Transform> pointGenerateEnemy;
    float timeToGenerateEnemy = 3, timeToGenerateEnemyPerSpawn = 0.25f; // seconds before a group of minions, and between minions of the same group
    int minEnemyPerSpawn = 1, maxEnemyPerSpawn = 3;
    int countEnemiesSpawnAfterDeadBoss = 5;
    float timeToGenerateEnemyPerSpawn_AfterDeadBoss = 0.01f;
    float MinAngleX = 10, MaxAngleX = 30, ExplosionEnemiesForce = 30;
};

/// A locomotive whose wagons fight. Runs on the level's track.
class CarBossTrain : public AbstractCarBoss {
public:
    using AbstractCarBoss::Init;
    void Init() override;
    void UpdateHpBar() override;
    void ListActors(ActorList& actors) override;
    /// Returns the locomotive, then the wagons in order.
    std::vector<Ref<Transform>> GetMoveTransforms() const;
    const std::vector<Ref<AbstractWagon>>& Wagons() const { return _wagons; }
    /// Returns null: `CarTrainDriveHandler` sets the train's drive.
    std::shared_ptr<AbstractDrive> MakeDrive() override { return nullptr; }

    float offsetBeetwenWagons = 2.5f;
    FIELDS_OF(AbstractCarBoss, offsetBeetwenWagons, _wagons, _topGun)

protected:
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnStep() override;

private:
    std::vector<Ref<AbstractWagon>> _wagons;
    Ref<Gun_RotatePlatform> _topGun;
};
