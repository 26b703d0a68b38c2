#pragma once

#include "game/actors/car.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/pools.h"

class SoundEmitter;

class BarSystem;
class CarEnemySound;

/// An alien car that hunts. Returns to its pool three seconds after its death. A minion explodes when it touches a victim or dies. It
/// also explodes when its fuse has burned down, but survives that.
class Car_Enemy : public Car, public virtual IPoolElement {
public:
    using Car::Init;
    void Init(bool isHaveGun);
    /// Returns `damage`, except when an ordinary enemy attacks a civilian or another enemy: the template sets those amounts.
    float DamageTo(const IActor& victim, float damage) const override;
    void KillCompletely() override;
    void SetEndGame() override;
    virtual void UpdateHpBar();
    /// Sets off a bomb at the car's position. It hurts the player's side.
    void Boom();
    virtual std::shared_ptr<AbstractDrive> MakeDrive();
    void ShowAttack(bool attacks) override;
    void JumpBack() override;

    bool IsUsing() const override { return _isUsing; }
    void SetUse() override { _isUsing = true; }
    void SetUnUse() override { _isUsing = false; }

    Ref<IActor> TargetToMove; ///< the actor that this car was sent to attack
    bool Drop_CardKey_AfterDead = false;
    float endurance = 1; ///< multiplier for the template's hit points, applied by `Init`
    float EatDmgEnemyPerFrame = 0.03f, EatDmgCivilPerFrame = 0.2f;
    float DeathDelay_Sec = 3;
    Ref<BarSystem> barSystem;
    Ref<SceneObject> Threat; ///< warning shown while this car attacks

    FIELDS_OF(Car, Drop_CardKey_AfterDead, EatDmgEnemyPerFrame, EatDmgCivilPerFrame, DeathDelay_Sec, distanceToTargetForChangeAcceleration,
              multiplieAccelerationNearTarget, barSystem, carEnemySoundSystem, Threat, minDistToPlayerToPlaySoundAttack, timeToBoom, BombTypeBoom,
              studioEventEmitter_TimerToBoom)

protected:
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnStep() override;
    void OnDisabled() override;
    void OnContactEnter(const Contact& contact) override;
    bool GetDmgByType(const Hit& hit) override;

    Ref<CarEnemySound> carEnemySoundSystem;

private:
    bool IsMinion() const { return _currentActorType == ActorType::Minion; }
    Routine CountDown();
    Routine Leave();
    void StopCountDown();
    void Recoil(const IActor& eater);

    float distanceToTargetForChangeAcceleration = 2.7f, multiplieAccelerationNearTarget = 0.3f;
    float minDistToPlayerToPlaySoundAttack = 2.5f, timeToBoom = 7;
    Pool::Bomb BombTypeBoom = Pool::Bomb::Bomb_Minion_boss_1;
    Ref<SoundEmitter> studioEventEmitter_TimerToBoom;
    float _defSpeedAcceleration = 0, _hpOnAwake = -1;
    double _recoilsAgain = 0; // time from which this car can recoil again
    bool _isUsing = false;
    RoutineHandle _countDown;
};
