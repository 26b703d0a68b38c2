#pragma once

#include "engine/physics/contact.h"
#include "engine/render/particles.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/position_wrappers.h"
#include "game/level/traps/trap.h"

class ReviveSystem;

/// Hurts the cars that touch it: blades, spikes, needles.
class OnCollisionDamage : public Component {
public:
    Event<> onCollisionStay; ///< raised each physics step while something solid touches it; needs `UseOnCollisionStay`

    FIELDS_OF(Component, Damage, MaxFrameToDamage, DamagePlayer, DamageEnemy, DamageCivil, UseOnCollisionEnter, UseOnCollisionStay, UseOnTriggerEnter,
              UseOnTriggerStay, AddForce, ForcePower, YForce)

protected:
    void OnContactEnter(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;
    void OnContactExit(const Contact&) override { _currentFrame = 0; }
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;

private:
    void Hit(const Collider& other) const;
    void Hit(const Contact& contact) const;
    bool IsTimeToHit();

    float Damage = 10;
    int MaxFrameToDamage = 10; // there is a hit every `MaxFrameToDamage + 2` physics steps
    bool DamagePlayer = true, DamageEnemy = false, DamageCivil = false;
    bool UseOnCollisionEnter = true, UseOnCollisionStay = false, UseOnTriggerEnter = false, UseOnTriggerStay = false;
    bool AddForce = false;
    float ForcePower = 2500, YForce = 20; // horizontally away from the collider, and upward
    int _currentFrame = 0;
};

/// Mud that damages every actor in it.
class Trap_OnTriggerDamage : public Component {
public:
    FIELDS_OF(Component, DmgPerFrame)

protected:
    void OnTriggerStay(Collider& other) override;

private:
    float DmgPerFrame = 1; // per physics step
};

/// A harmful puddle. After `Init` it dries up within seconds.
class TrapPoison : public Trap {
public:
    void Init() override;
    void SetDamage(float damage) { _damage = damage; }
    void OnCarStay(Car& car, const std::string& param) override;

    FIELDS_OF(Trap, _damage, _damageType, _timeToScaler, _timeScaler)
    METHODS_OF(Trap, Init)

protected:
    void OnDisabled() override;

private:
    Routine DryUp();

    float _damage = 25; // per physics step
    Car::DamageType _damageType{};
    float _timeToScaler = 5, _timeScaler = 2; // in seconds: how long the puddle keeps its size, then how long it shrinks
};

/// Leaves a puddle on the ground where its bomb explodes or its car dies.
class PuddleAtEnd : public Component {
public:
    FIELDS_OF(Component, trap)

protected:
    void OnCreated() override;

private:
    void Spill() const;

    Pool::Trap trap = Pool::Trap::poison;
};

/// Deep water or a chasm: kills the cars that fall in. Those with a life left respawn beside it.
class DeadTrigger : public Component {
public:
    Ref<Transform> PointPosPlayerAfterRevive;
    FIELDS_OF(Component, PointPosPlayerAfterRevive)

protected:
    void OnCreated() override;
    void OnTriggerEnter(Collider& other) override;

private:
    std::unique_ptr<TransformWrapper> _revivePoint;
};
