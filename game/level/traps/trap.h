#pragma once

#include "engine/core/event.h"
#include "engine/physics/collider.h"
#include "game/actors/car.h"
#include "game/foundation/pools.h"

class Car_Civil;
class Car_Enemy;
class Car_Player;

/// A trigger volume that notifies its listeners when cars drive in.
class Trigger : public Component {
public:
    Event<Collider&, Car_Enemy&> onTriggerEnterEnemyAction;
    Event<Collider&, Car_Player&> onTriggerEnterPlayerAction;
    Event<Collider&, Car_Civil&> onTriggerEnterCivilAction;

    bool UseOnTriggerEnter = true, UseOnTriggerStay = false; ///< if both are false, the collider is solid
    bool TriggerOnPlayer = true, TriggerOnEnemy = false, TriggerOnCivil = false;
    std::string Param; ///< distinguishes the triggers of one trap

    FIELDS_OF(Component, UseOnTriggerEnter, UseOnTriggerStay, TriggerOnPlayer, TriggerOnEnemy, TriggerOnCivil, Param)

protected:
    void OnCreated() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    virtual void OnCarEnter(Car&) {}
    virtual void OnCarStay(Car&) {} ///< called each physics step
    virtual void OnCarExit(Car&) {}

private:
    Car* FindCar(const Collider& other) const;
};

/// Base of all traps. No one is credited with their kills.
class Trap : public BasePoolElement {
public:
    /// Arms the trap again after it has been taken from the pool.
    virtual void Init() {}

    // Called by the trap's triggers
    virtual void OnCarEnter(Car&, const std::string&) {}
    virtual void OnCarStay(Car&, const std::string&) {}
    virtual void OnCarExit(Car&) {}

    FIELDS_OF(BasePoolElement)

protected:
    void OnDisabled() override { SetUnUse(); }
};

/// Passes the cars in this trigger volume on to its trap.
class TrapTrigger : public Trigger {
public:
    Ref<Trap> trap;
    FIELDS_OF(Trigger, trap)

protected:
    void OnCarEnter(Car& car) override;
    void OnCarStay(Car& car) override;
    void OnCarExit(Car& car) override;
};

/// Returns the car that the collider belongs to. Null if there is none, or if its kind isn't selected.
Car* FindCar(const Collider& collider, bool isPlayer, bool isEnemy, bool isCivil);
/// Activates one object, e.g. a sound, and deactivates the other. Either may be null.
void Toggle(const Ref<SceneObject>& on, const Ref<SceneObject>& off);
