#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/contracts/cars.h"
#include "game/data/config/equipment_tables.h"
#include "game/foundation/actor_component.h"

/// A small companion that flies beside its car and fights. Can't be hurt. After creating one, call `SetTeam`, then `Init`.
class Dron : public ActorComponent, public virtual ITransform {
public:
    /// `defaultDronePoint` is the drone's place beside the car. The caller has to keep it alive.
    virtual void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint);
    /// Attacks `target`; null sends the drone home.
    virtual void SetTarget(IActor* target) { _target = target; }
    void BackToDronePoint() { SetTarget(nullptr); }
    /// Shrinks to nothing, then destroys itself.
    virtual void Leave() { Start(Shrink()); }

    Weapon weapon; ///< credits the drone's kills to its car; set before `Init`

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
    /// Flies to the target or home, driven by forces.
    void OnStep() override;
    void OnContactEnter(const Contact& contact) override;

    /// Keeps the current target, or picks the nearest opponent. Returns null and flies home if there is none.
    IActor* Hunt();
    /// Returns the nearest opponent in range that `IsPrey` accepts, or null.
    IActor* FindTarget() const;
    virtual bool IsPrey(const IActor& opponent) const;
    /// Returns the position to fly to.
    virtual Vec3 TargetPosition() const;

    /// Follows the car closely. For drones that never leave it.
    void FollowDronePoint();
    /// Turns by at most `degrees`, with pitch and roll limited by `ClampXZ`.
    void TurnTowards(const Quat& rotation, float degrees);

    Ref<IActor> _target;
    Ref<const IReadOnlyTransform> _defaultDronePoint;
    float _speedAcseleration = 10, _rotateSpeed = 1; // `_rotateSpeed` in degrees per physics step, or per second for drones that stay at their car
    float ClampXZ = 0.1f;                            // limit of pitch and roll: sine of half the angle

private:
    void Fly(Vec3 offset);
    /// If the drone is too far from its car, moves it there immediately and returns true.
    bool ReturnFromAfar();
    Routine PassGround();
    Routine Shrink();

    Ref<Body> Rigidbody_RB;
    Ref<Collider> _collider;
    float _maxSpeed = 80; // the square of the maximum speed in units per second
    float _radiusFindTarget = 10;
    bool _useSmoothRot = false;
    float _stabilize = 0; // multiplier for its turning speed
};

/// Creates drones and adds them to the level's actors.
namespace DronsFactory {
/// Returns null and logs an error if there is no such drone.
Dron* Create(Teams team, const Weapon& weapon, const IReadOnlyTransform& defaultDronPoint, int id, const DronsConfig::Upgrade& upgrade);
Dron* Create(Teams team, const Weapon& weapon, const IReadOnlyTransform& defaultDronPoint, int id, int tier);
}
