#pragma once

#include "engine/core/event.h"
#include "engine/physics/collider.h"
#include "game/actors/car.h"
#include "game/foundation/pools.h"

class Car_Civil;
class Car_Enemy;
class Car_Player;

/// A volume that tells which cars drive into it.
class Trigger : public Component {
public:
    Event<Collider&, Car_Enemy&> onTriggerEnterEnemyAction;
    Event<Collider&, Car_Player&> onTriggerEnterPlayerAction;
    Event<Collider&, Car_Civil&> onTriggerEnterCivilAction;

    bool UseOnTriggerEnter = true, UseOnTriggerStay = false; ///< with neither the collider is solid
    bool TriggerOnPlayer = true, TriggerOnEnemy = false, TriggerOnCivil = false;
    std::string Param; ///< tells several volumes of one trap apart

    FIELDS_OF(Component, UseOnTriggerEnter, UseOnTriggerStay, TriggerOnPlayer, TriggerOnEnemy, TriggerOnCivil, Param)

protected:
    void OnCreated() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    virtual void OnCarEnter(Car&) {}
    virtual void OnCarStay(Car&) {} ///< each physics step
    virtual void OnCarExit(Car&) {}

private:
    Car* FindCar(const Collider& other) const;
};

/// What lies in wait for cars. Nobody is credited with its kills.
class Trap : public BasePoolElement {
public:
    /// Arms it again after it was taken from the pool.
    virtual void Init() {}

    // Told by its volumes
    virtual void OnCarEnter(Car&, const std::string&) {}
    virtual void OnCarStay(Car&, const std::string&) {}
    virtual void OnCarExit(Car&) {}

    FIELDS_OF(BasePoolElement)

protected:
    void OnDisabled() override { SetUnUse(); }
};

/// A volume of a trap.
class TrapTrigger : public Trigger {
public:
    Ref<Trap> trap;
    FIELDS_OF(Trigger, trap)

protected:
    void OnCarEnter(Car& car) override;
    void OnCarStay(Car& car) override;
    void OnCarExit(Car& car) override;
};

/// The car whose collider this is, if it is of a kind that counts.
Car* FindCar(const Collider& collider, bool isPlayer, bool isEnemy, bool isCivil);
/// Switches one sound on and the other off; either may be missing.
void Toggle(const Ref<SceneObject>& on, const Ref<SceneObject>& off);
