#pragma once

#include "engine/core/event.h"
#include "game/contracts/actors.h"

/// An actor without a scene. It stays in place, faces along the z axis and takes all damage in full.
class Figure : public Tracked, public virtual IActor {
public:
    explicit Figure(int id, Vec3 position = {}, Teams team = Teams::Team_1, ActorType type = ActorType::Enemy)
        : id(id), position(position), team(team), type(type) {}

    int id;
    Vec3 position;
    Teams team;
    ActorType type;
    float hp = 100;

    Event<IActor*, Contracts::Car::DamageType, float>& onTakeDamage() override { return _onTakeDamage; }
    Event<IActor&>& onDead() override { return _onDead; }
    Teams Team() const override { return team; }
    ActorType CurrentActorType() const override { return type; }
    Bounds PhysicGlobalWorldBounds() const override { return {position, position}; }
    Body* Rigidbody() const override { return nullptr; }
    bool IsDeath() const override { return hp <= 0; }
    bool IsActive() const override { return true; }
    float RadiusBody() const override { return 1; }
    float CurrentHP() const override { return hp; }
    float MaxHP() const override { return 100; }
    void SetTeam(Teams value) override { team = value; }
    void TakeDamage(IActor*, Contracts::Car::DamageType, float damage, const Weapon&) override { hp -= damage; }
    int GetGameObjectInstanceID() const override { return id; }
    Vec3 Position() const override { return position; }
    Vec3 Forward() const override { return Vec3::Forward(); }
    Quat Rotation() const override { return {}; }

private:
    Event<IActor*, Contracts::Car::DamageType, float> _onTakeDamage;
    Event<IActor&> _onDead;
};
