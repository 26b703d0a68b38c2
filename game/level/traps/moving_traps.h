#pragma once

#include "engine/render/particles.h"
#include "game/contracts/pool_keys.h"
#include "game/level/traps/trap.h"

class ObjectMoveToDestroy;
class ObjectOnCollision;

// Each force acts for one physics step. Only the magnet's effect depends on the car's mass. All other forces add 1/50 of their value
// to the car's speed.

/// Pulls cars toward it in pulses, harder the farther away they are, until the fight is over.
class TrapMagnet : public Trap {
public:
    void OnCarStay(Car& car, const std::string& param) override;
    FIELDS_OF(Trap, MagnetPower, MagnetPoint, TimeMagneting, TimeReloading, Pulse)

protected:
    void OnEnabled() override { Start(Work()); }

private:
    Routine Work();

    float MagnetPower = 500;
    Ref<Transform> MagnetPoint;
    float TimeMagneting = 1, TimeReloading = 1; // seconds
    Ref<SceneObject> Pulse;                     // effect shown while the magnet pulls
    bool _isMagnet = false;
};

class Trap_Trampoline : public Trap {
public:
    void OnCarEnter(Car& car, const std::string& param) override;
    FIELDS_OF(Trap, ForcePower, refSound)

private:
    float ForcePower = 7000; // upward
    std::string refSound;
};

/// Boosts a car in the direction it's facing.
class Trap_Turbo_SpringBoard : public Trap {
public:
    void OnCarEnter(Car& car, const std::string& param) override;
    FIELDS_OF(Trap, ForcePower, refSound)

private:
    float ForcePower = 7000;
    std::string refSound;
};

/// Alternates between eruptions and pauses until the fight is over.
class EruptingTrap : public Trap {
public:
    FIELDS_OF(Trap, TriggerGO, ParticleSystemGeyser, _warning, TimeTurnOnGayser, TimeTurnOffGayser)

protected:
    void OnEnabled() override { Start(Work()); }

private:
    Routine Work();

    Ref<SceneObject> TriggerGO;                         // the trigger volume, and anything else that exists only during an eruption
    Ref<ParticleEffect> ParticleSystemGeyser, _warning; // `_warning` plays during each pause
    float TimeTurnOnGayser = 3, TimeTurnOffGayser = 1;  // seconds
};

/// Throws cars up.
class Trap_Geyser : public EruptingTrap {
public:
    void OnCarEnter(Car& car, const std::string& param) override;
    FIELDS_OF(EruptingTrap, ForcePower, Damage)

private:
    float ForcePower = 10000, Damage = 25;
};

/// Sets cars on fire.
class Trap_Fire_Geyser : public EruptingTrap {
public:
    void OnCarEnter(Car& car, const std::string& param) override;
    FIELDS_OF(EruptingTrap, flameDamagePerFrame, flameDuring, flameType)

private:
    float flameDamagePerFrame = 0.1f, flameDuring = 3; // damage per frame; seconds for which a car burns
    Pool::GFXs flameType = Pool::GFXs::burning_blazingFire_medium;
};

/// A wrecking ball on a swinging arm. Cars that it hits tumble for a while.
class Trap_BuildingDestroyer : public Trap {
public:
    void OnCarEnter(Car& car, const std::string& param) override;
    FIELDS_OF(Trap, DynamicTranform, SphereTransform, Speed, RotateMaxAngle, Damage, ForcePower, YForce, ForceRotate, RotateRB, refSound_Kick)

protected:
    void OnStep() override;

private:
    Ref<Transform> DynamicTranform, SphereTransform;
    float Speed = 10;    // degrees per physics step; the ball's highest speed is 0.6 times this
    Vec3 RotateMaxAngle; // z: how far the ball swings to each side, in degrees
    float Damage = 30;
    float ForcePower = 120, YForce = 70; // along the swing, and up
    float ForceRotate = 50;
    Vec3 RotateRB; // the spin of a car that is hit
    std::string refSound_Kick;
    float _direction = 1;
};

/// Drops its load when the first car comes.
class Trap_DropDown : public Trap {
public:
    void OnCarEnter(Car& car, const std::string& param) override;
    FIELDS_OF(Trap, RigidbodyDynamics, objectsOnCollisions, objectsMoveToDestroy, refSound)

protected:
    void OnCreated() override;

private:
    void Hold(bool hold);

    std::vector<Ref<Body>> RigidbodyDynamics;
    std::vector<Ref<ObjectOnCollision>> objectsOnCollisions; // can be broken only after the load has dropped
    std::vector<Ref<ObjectMoveToDestroy>> objectsMoveToDestroy;
    std::string refSound;
    bool _isExecuted = false;
};
