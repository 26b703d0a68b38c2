#pragma once

#include "game/actors/actor.h"
#include "game/actors/scraps.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/equipment_tables.h"
#include "game/foundation/position_wrappers.h"

class BombCatapult;
class CivilWagonDrop;
class Gun_RotatePlatform;

/// Decides what a civil wagon releases when it breaks.
class ITrainDrop {
public:
    using Type = Contracts::TrainDrop_Controller::Type;
    virtual ~ITrainDrop() = default;
    /// Releases what the wagon carries. Returns its type, or `none`.
    virtual Type SpawnDropByWagon(CivilWagonDrop& wagon) = 0;
    virtual void GenerateDropInWagons(const std::vector<CivilWagonDrop*>& wagons) = 0;
};
/// The `ITrainDrop` of the running level; null if there is none.
Ref<ITrainDrop>& TrainDrop();

/// A wagon of a train. Has its own hit points; the train's drive only moves it.
class AbstractWagon : public Actor {
public:
    void Kill() override;
    float RadiusBody() const override { return 1.5f; }

    FIELDS_OF(Actor, _scrapsManager, _artGO, _cargoGO)

protected:
    void HideArt();
    void DropScraps();

private:
    Ref<ScrapsManager> _scrapsManager;
    Ref<SceneObject> _artGO, _cargoGO;
};

/// A wagon of the boss's train, which fights on its own.
class AlienWagon : public AbstractWagon {
public:
    ActorType CurrentActorType() const override { return ActorType::AlienWagon; }
    void Run() override;
    void Stop() override;
    void Kill() override;
    FIELDS_OF(AbstractWagon)

protected:
    /// The wagon's attacks, from `Run` until `Stop`.
    virtual Routine DelayerCor();

private:
    RoutineHandle _delayerCor;
};

/// A wagon that drops bombs at regular intervals.
class AlienWagonBombGenerator : public AlienWagon {
public:
    FIELDS_OF(AlienWagon, _bombType, _data, _bombPointSpawn, _timeToGenerateBomb)

protected:
    Routine DelayerCor() override;

private:
    void DropBomb();

    Pool::Bomb _bombType = Pool::Bomb::Enemy_Bomb_01;
    Bombs_Config::Upgrade _data;
    Ref<Transform> _bombPointSpawn;
    float _timeToGenerateBomb = 3; // seconds
};

/// A wagon that turns its catapult to the first target in range and throws.
class AlienWagonCatapult : public AlienWagon {
public:
    struct Model {
        float predictionValue = 3; // units; aims at most this far ahead of a moving target
        float maxDistanceToThrow = 20;
        float minAngleToThrow = -30, maxAngleToThrow = 30; // degrees from the catapult's forward direction, positive to the left
        float speedCatapultRotation = 2;
        FIELDS(predictionValue, maxDistanceToThrow, minAngleToThrow, maxAngleToThrow, speedCatapultRotation)
    };
    void Init() override;
    FIELDS_OF(AlienWagon, _model, _bombCatapult)

protected:
    Routine DelayerCor() override;

private:
    IActor* FindTarget() const;
    void TurnTo(Vec3 target);

    Model _model;
    Ref<BombCatapult> _bombCatapult;
    PositionWrapper _aim{{}};
};

/// A wagon with guns that aim and shoot on their own.
class AlienWagonWithBlasters : public AlienWagon {
public:
    void Init() override;
    FIELDS_OF(AlienWagon, _gunsRotatePlatforms)

protected:
    void OnEnabled() override { Start(ShowGuns()); }

private:
    Routine ShowGuns();

    std::vector<Ref<Gun_RotatePlatform>> _gunsRotatePlatforms;
};

/// A wagon of the civilian train. Releases its cargo when it is destroyed. If the cargo is a turret, the wagon fights on and has
/// to be destroyed again.
class CivilWagonDrop : public AbstractWagon {
public:
    ActorType CurrentActorType() const override { return _currentActorType; }
    /// Called when the cargo is a turret. Values of 0 keep the current ones.
    void ShowTurrets(float newWagonMaxHp, float turretDamage);
    void Stop() override;
    void Kill() override;

    std::vector<Ref<Gun_RotatePlatform>> gunsRotatePlatforms;
    bool CanTransformToTurret = false;
    bool isModifyToTurret = false;

    FIELDS_OF(AbstractWagon, gunsRotatePlatforms, CanTransformToTurret, _cargo, _currentActorType, Explosion_Radius, Explosion_Force)

private:
    void ExpForce();

    Ref<SceneObject> _cargo;
    ActorType _currentActorType = ActorType::Wagon;
    float Explosion_Radius = 7, Explosion_Force = 7000;
};
