#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "game/contracts/cars.h"

class Car_Player_TurboBite;

/// A thing that a player's jaws can gnaw at.
class IGnawable {
public:
    virtual ~IGnawable() = default;
    /// False when nothing is left to bite.
    virtual bool OnGnawed(float damage) = 0;
};

/// The volume of the jaws: bites each opponent in it once a physics step.
class Car_EatTrigger : public Component {
public:
    struct Eater {
        Teams team = Teams::Undefined;
        ActorType type = ActorType::None;
        std::function<void(IActor&)> onEat;
        float damage = 0; ///< to things, a step
        Ref<Animator> animator;
        Ref<Car_Player_TurboBite> turboBite;
    };
    void Init(Eater eater);
    void Activate(bool active) { _active = active; }
    /// Chews for at least a second.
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

/// The volume below a car: tells whether it stands on the ground or on a car, and turns it over when it has lain too long.
class Car_OnGroundTrigger : public Component {
public:
    /// While `turnOver` gives false it is asked again in the next step.
    void Init(std::function<void(bool)> onGround, std::function<void(bool)> onCar, std::function<bool()> turnOver, int stepsToTurnOver);

    FIELDS_OF(Component)

protected:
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
