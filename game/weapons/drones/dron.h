#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/contracts/cars.h"
#include "game/data/config/equipment.h"

struct TargetData {
    IActor* target = nullptr;
    float distanceToTarget = 0;
};

/// A small companion that flies beside its car and fights in the way of its kind. Nobody can hurt it. Whoever makes one calls
/// `SetTeam`, then `Init`.
class Dron : public Component, public virtual IActor, public virtual ITransform {
public:
    using DamageType = Contracts::Car::DamageType;

    void SetTeam(Teams team) override { _team = team; }
    /// Its place beside the car belongs to somebody else, who keeps it.
    virtual void Init(const DronsConfig::Dron::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint);
    /// Goes at somebody; null leaves it without a target.
    virtual void SetTarget(IActor* target, float distance);
    virtual void SetTarget(const TargetData& data) { SetTarget(data.target, data.distanceToTarget); }
    void BackToDronePoint();
    void BackToDronePoint(const IReadOnlyTransform& point);

    Event<IActor&> onKill;
    Event<Dron&> onDeactive;

    Event<IActor*, DamageType, float>& onTakeDamage() override { return _onTakeDamage; }
    Event<IActor&>& onDead() override { return _onDead; }
    Teams Team() const override { return _team; }
    ActorType CurrentActorType() const override { return ActorType::Dron; }
    Bounds PhysicGlobalWorldBounds() const override { return _collider ? _collider->GetBounds() : Bounds{Position(), Position()}; }
    Body* Rigidbody() const override { return Rigidbody_RB.Get(); }
    bool IsDeath() const override { return false; }
    bool IsActive() const override { return Object().IsActive(); }
    float RadiusBody() const override { return 1.5f; }
    float CurrentHP() const override { return 0; }
    float MaxHP() const override { return 0; }
    int GetGameObjectInstanceID() const override { return Object().Id(); }
    Vec3 Position() const override { return GetTransform().Position(); }
    Vec3 Forward() const override { return GetTransform().Forward(); }
    Quat Rotation() const override { return GetTransform().Rotation(); }
    void SetPosition(Vec3 position) override { GetTransform().SetPosition(position); }
    void SetForward(Vec3 forward) override { GetTransform().SetRotation(Quat::Look(forward)); }
    void SetRotation(const Quat& rotation) override { GetTransform().SetRotation(rotation); }
    void TakeDamage(IActor* attacker, DamageType type, float damage, const OnKill& = {}) override { _onTakeDamage(attacker, type, damage); }

    FIELDS_OF(Component, Rigidbody_RB, _collider)

protected:
    void OnDisabled() override { onDeactive(*this); }

    Ref<Body> Rigidbody_RB;
    Ref<Collider> _collider;
    Ref<const IReadOnlyTransform> _defaultDronePoint, _targetToMove;
    bool _isGoToDefPos = true; // it returns, or rests at its place

private:
    Teams _team{};
    Event<IActor*, DamageType, float> _onTakeDamage;
    Event<IActor&> _onDead;
};

/// Makes drones and puts them on the field.
namespace DronsFactory {
/// Null, and a log line, when there is no such drone.
Dron* Create(Teams team, const IReadOnlyTransform& defaultDronPoint, int id, const DronsConfig::Dron::Upgrade& upgrade);
Dron* Create(Teams team, const IReadOnlyTransform& defaultDronPoint, int id, int tier);
}
