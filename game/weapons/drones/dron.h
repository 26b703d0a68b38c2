#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/contracts/cars.h"
#include "game/data/config/equipment_tables.h"
#include "game/foundation/actor_component.h"

/// A small companion that flies beside its car and fights in the way of its kind. Nobody can hurt it. Whoever makes one calls
/// `SetTeam`, then `Init`.
class Dron : public ActorComponent, public virtual ITransform {
public:
    /// Its place beside the car belongs to somebody else, who keeps it.
    virtual void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint);
    /// Goes at somebody; null calls it home.
    virtual void SetTarget(IActor* target) { _target = target; }
    void BackToDronePoint() { SetTarget(nullptr); }

    Weapon weapon; ///< its own kills count for its car; set before `Init`

    ActorType CurrentActorType() const override { return ActorType::Dron; }
    Bounds PhysicGlobalWorldBounds() const override { return _collider ? _collider->GetBounds() : Bounds{Position(), Position()}; }
    Body* Rigidbody() const override { return Rigidbody_RB.Get(); }
    bool IsDeath() const override { return false; }
    float RadiusBody() const override { return 1.5f; }
    float CurrentHP() const override { return 0; }
    float MaxHP() const override { return 0; }
    void SetPosition(Vec3 position) override { GetTransform().SetPosition(position); }
    void SetForward(Vec3 forward) override { GetTransform().SetRotation(Quat::Look(forward)); }
    void SetRotation(const Quat& rotation) override { GetTransform().SetRotation(rotation); }
    void TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& = {}) override { _onTakeDamage(attacker, type, damage); }

    FIELDS_OF(ActorComponent, Rigidbody_RB, _collider, ClampXZ)

protected:
    /// Flies by force to its target, or home.
    void OnStep() override;
    void OnContactEnter(const Contact& contact) override;

    /// Goes on with its target, or takes the nearest opponent. Null, and on its way home, when there is none.
    IActor* Hunt();
    /// The nearest opponent that it cares for.
    IActor* FindTarget() const;
    virtual bool IsPrey(const IActor& opponent) const;
    /// Where it flies.
    virtual Vec3 TargetPosition() const;

    /// For those that never leave their car.
    void FollowDronePoint();
    /// Nods and leans no further than `ClampXZ` lets it.
    void TurnTowards(const Quat& rotation, float degrees);

    Ref<IActor> _target;
    Ref<const IReadOnlyTransform> _defaultDronePoint;
    float _speedAcseleration = 10, _rotateSpeed = 1; // degrees a step, for those that follow their car a second
    float ClampXZ = 0.1f;                            // sine of half the angle

private:
    void Fly(Vec3 way);
    /// True when it had lost its car: it is back at once then.
    bool ReturnFromAfar();
    Routine PassGround();

    Ref<Body> Rigidbody_RB;
    Ref<Collider> _collider;
    float _maxSpeed = 80; // squared
    float _radiusFindTarget = 10;
    bool _useSmoothRot = false;
    float _stabilize = 0; // of its turn
};

/// Makes drones and puts them on the field.
namespace DronsFactory {
/// Null, and a log line, when there is no such drone.
Dron* Create(Teams team, const Weapon& weapon, const IReadOnlyTransform& defaultDronPoint, int id, const DronsConfig::Upgrade& upgrade);
Dron* Create(Teams team, const Weapon& weapon, const IReadOnlyTransform& defaultDronPoint, int id, int tier);
}
