#pragma once

#include "engine/core/enums.h"
#include "engine/core/event.h"
#include "engine/core/math.h"
#include "engine/core/tracked.h"
#include "game/contracts/enum_forwards.h"

#include <functional>
#include <vector>

class Body;
class IActor;
using ActorList = std::vector<IActor*>;

ENUM(Teams, Undefined, Team_1, Team_2, Team_3, Team_4)
ENUM(ActorType, Player, Enemy, Civil, Boss, Minion, None, Static, TestRoomBox, Cocoon, Dron, AlienTurret, Wagon, AlienWagon)

// Enums that belong to a class are in a namespace named after it, so that they can be used before the class is defined. The class
// aliases them.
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
    /// Returns the id of the scene object. Two interfaces with the same id belong to the same object.
    virtual int GetGameObjectInstanceID() const = 0;
};

/// The piece of equipment that deals damage, and its owner. A match credits the owner with every kill, even if another attacker is named.
/// A level credits the attacker, and looks at the weapon only for weekly missions and to praise the player.
struct Weapon {
    /// Returns the same weapon for kills that don't count for weekly missions: by gadgets, and by fires left by rams and bombs.
    Weapon NotForWeek() const { return {owner, type, false}; }

    Ref<IActor> owner;    ///< null for traps and level objects
    EquipmentType type{}; ///< `None` for bites
    bool countsForWeek = true;
};

/// Anything that can be aimed at, hurt and killed.
class IActor : public virtual IActiveble, public virtual IReadOnlyTransform, public virtual IGameObject {
public:
    /// Raised each time damage takes effect. Passes the attacker, which may be null, the kind of damage and the amount.
    virtual Event<IActor*, Contracts::Car::DamageType, float>& onTakeDamage() = 0;
    /// Raised once, when the actor dies.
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
    /// If the damage kills, `Fight::onKill` reports the weapon `by`.
    virtual void TakeDamage(IActor* attacker, Contracts::Car::DamageType type, float damage, const Weapon& by = {}) = 0;
};

/// The interface of pickups, for drivers that look for them.
class IBonus : public virtual IActiveble, public virtual IGameObject, public virtual IReadOnlyTransform {
public:
    virtual Contracts::CollectibleObject::Types CurrentBonusType() const = 0;
};
