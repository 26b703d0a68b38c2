#pragma once

#include "engine/core/enums.h"
#include "engine/core/event.h"
#include "engine/core/math.h"
#include "engine/core/tracked.h"
#include "game/contracts/kinds.h"

#include <functional>
#include <vector>

class Body;
class IActor;
using ActorList = std::vector<IActor*>;

ENUM(Teams, Undefined, Team_1, Team_2, Team_3, Team_4)
ENUM(ActorType, Player, Enemy, Civil, Boss, Minion, None, Static, TestRoomBox, Cocoon, Dron, AlienTurret, Wagon, AlienWagon)

// Enums that belong to a class stand in a namespace named after it, so that they can be used before the class exists. The
// class itself aliases them.
namespace Contracts::Car {
ENUM(DamageType, Undefine, Eat, Bomb, Ram, Flame, Bullet, Collision, Explotion, EatTuboBite, Water)
}
namespace Contracts::CollectibleObject {
ENUM(Types, none, HP, Ruby, Turbo, Bomb = 5, Alloy, Chem, Electronic, Energycell)
}

class IReadOnlyPosition {
public:
    virtual ~IReadOnlyPosition() = default;
    virtual Vec3 Position() const = 0;
};

class IReadOnlyTransform : public virtual IReadOnlyPosition {
public:
    virtual Vec3 Forward() const = 0;
    virtual Quat Rotation() const = 0;
};

class IPosition : public virtual IReadOnlyPosition {
public:
    virtual void SetPosition(Vec3 position) = 0;
};

class ITransform : public virtual IReadOnlyTransform, public virtual IPosition {
public:
    virtual void SetForward(Vec3 forward) = 0;
    virtual void SetRotation(const Quat& rotation) = 0;
};

class IActiveble {
public:
    virtual ~IActiveble() = default;
    virtual bool IsActive() const = 0;
};

class IGameObject {
public:
    virtual ~IGameObject() = default;
    /// The id of its scene object, by which a collider leads back to it.
    virtual int GetGameObjectInstanceID() const = 0;
};

/// What hurts: a piece of equipment, and the car that carries it. That car is credited with the kill, whoever is named as attacker.
struct Weapon {
    Ref<IActor> owner;    ///< of traps, level objects, gadgets and what burns on from rams and bombs none
    EquipmentType type{}; ///< teeth are of no kind
};

/// Whatever can be aimed at, hurt and killed.
class IActor : public virtual IActiveble, public virtual IReadOnlyTransform, public virtual IGameObject {
public:
    /// Attacker (may be null), kind and amount of each accepted damage.
    virtual Event<IActor*, Contracts::Car::DamageType, float>& onTakeDamage() = 0;
    /// Once, when it dies.
    virtual Event<IActor&>& onDead() = 0;

    virtual Teams Team() const = 0;
    virtual ActorType CurrentActorType() const = 0;
    virtual Bounds PhysicGlobalWorldBounds() const = 0;
    virtual Body* Rigidbody() const = 0; ///< null when it has none
    virtual bool IsDeath() const = 0;
    virtual float RadiusBody() const = 0;
    virtual float CurrentHP() const = 0;
    virtual float MaxHP() const = 0;

    virtual void SetTeam(Teams team) = 0;
    /// When this kills it, `Fight::onKill` tells by whose weapon.
    virtual void TakeDamage(IActor* attacker, Contracts::Car::DamageType type, float damage, const Weapon& by = {}) = 0;
};

/// A pick-up as the drivers see it.
class IBonus : public virtual IActiveble, public virtual IGameObject, public virtual IReadOnlyTransform {
public:
    virtual Contracts::CollectibleObject::Types CurrentBonusType() const = 0;
};
