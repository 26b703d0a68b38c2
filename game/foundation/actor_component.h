#pragma once

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "game/contracts/actors.h"

/// Base of actors whose position and rotation are those of their object. Derived classes handle health and death.
class ActorComponent : public Component, public virtual IActor {
public:
    using DamageType = Contracts::Car::DamageType;

    Event<IActor*, DamageType, float>& onTakeDamage() override { return _onTakeDamage; }
    Event<IActor&>& onDead() override { return _onDead; }
    void SetTeam(Teams team) override { _team = team; }
    Teams Team() const override { return _team; }
    bool IsActive() const override { return Object().IsActive(); }
    int GetGameObjectInstanceID() const override { return Object().Id(); }
    Vec3 Position() const override { return GetTransform().Position(); }
    Vec3 Forward() const override { return GetTransform().Forward(); }
    Quat Rotation() const override { return GetTransform().Rotation(); }

    FIELDS_OF(Component, _team)

protected:
    Teams _team{};
    Event<IActor*, DamageType, float> _onTakeDamage;
    Event<IActor&> _onDead;
};
