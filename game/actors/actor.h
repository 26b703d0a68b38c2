#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/contracts/cars.h"
#include "game/foundation/actor_component.h"
#include "game/foundation/value_component.h"

class BarSystem;

/// An actor other than a car: a wagon or a turret. Any damage lowers its hit points.
class Actor : public ActorComponent {
public:
    virtual void Init() { IsInited = true; }
    virtual void Run() {}
    virtual void Stop() {}
    void SetTargetsTypes(std::vector<ActorType> types) { _targetsType = std::move(types); }

    float CurrentHP() const override { return hp.Current(); }
    float MaxHP() const override { return hp.Max(); }
    bool IsDeath() const override { return _isDeath; }
    Body* Rigidbody() const override { return _rigidbody.Get(); }
    Bounds PhysicGlobalWorldBounds() const override { return _collider ? _collider->GetBounds() : Bounds{Position(), Position()}; }
    void TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by = {}) override;
    /// Throws an exception if the actor is already dead.
    virtual void Kill();

    ValueComponent hp;
    bool IsInited = false;

    FIELDS_OF(ActorComponent, _hp, _rigidbody, _collider)

protected:
    void OnCreated() override;

    std::vector<ActorType> _targetsType;
    Ref<Body> _rigidbody;
    Ref<Collider> _collider;

private:
    float _hp = 100;
    bool _isDeath = false;
};

/// Keeps a health bar up to date for the actor on the same object.
class ActorHPBarVisualizer : public Component {
public:
    FIELDS_OF(Component, _barSystem)

protected:
    void OnCreated() override;
    void OnFirstFrame() override { Show(); }

private:
    void Show();

    Ref<Actor> _actor;
    Ref<class BarSystem> _barSystem;
};
