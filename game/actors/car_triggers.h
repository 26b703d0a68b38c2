#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "game/contracts/cars.h"

class Car_Player_TurboBite;

/// An object that a player's jaws can gnaw at.
class IGnawable {
public:
    virtual ~IGnawable() = default;
    /// Returns false when nothing is left to bite.
    virtual bool OnGnawed(float damage) = 0;
};

/// The trigger volume of the jaws. Bites each opponent inside once per physics step.
class Car_EatTrigger : public Component {
public:
    struct Eater {
        Teams team = Teams::Undefined;
        ActorType type = ActorType::None;
        std::function<void(IActor&)> onEat;
        float damage = 0; ///< damage to `IGnawable` objects, per physics step
        Ref<Animator> animator;
        Ref<Car_Player_TurboBite> turboBite;
    };
    void Init(Eater eater);
    void Activate(bool active) { _active = active; }
    /// Starts the chewing animation for one second, or stops it. Calls during that second are ignored.
    void SetAnim(bool active);

    FIELDS_OF(Component)

protected:
    void OnTriggerStay(Collider& other) override;
    void OnDisabled() override { _eatingAnim = false; }

private:
    Routine Hold();

    Eater _eater;
    bool _active = false;
    bool _eatingAnim = false;
};

/// The trigger volume below a car. Reports whether the car is on the ground or on another car, and has the car righted when it has
/// been off its wheels for too long.
class Car_OnGroundTrigger : public Component {
public:
    /// If `turnUpright` returns false, it is called again in the next physics step.
    void Init(std::function<void(bool)> onGround, std::function<void(bool)> onCar, std::function<bool()> turnUpright, int stepsToTurnUpright);

    FIELDS_OF(Component)

protected:
    void OnEnabled() override { _returnCounter = 0; } // the pooled car may have been lying on its roof
    void OnStep() override;
    void OnLateFrame() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    bool IsToppled() const;

    std::function<void(bool)> _onGroundAct, _onGroundAct_OnCar;
    std::function<bool()> _mustReturnAct;
    int _framesToReturn = 0, _returnCounter = 0;
    bool _isOnGround = true, _isOnGround_OnCar = true;
};
