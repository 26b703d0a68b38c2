#pragma once

#include "game/actors/car_player.h"
#include "game/ui/panel.h"

/// Lets the player turn an object with a finger. Once released, the object stops spinning within a second.
class RigidBodyRotator : public Component {
public:
    /// Turns the object along with a finger. `torque.y` is the finger's horizontal movement, negated, as a fraction of the screen's
    /// width.
    void AddTorque(Vec2 torque) { _pushed += torque.y * _multiplier; }
    FIELDS_OF(Component, _multiplier)

protected:
    void OnFrame() override;

private:
    float _multiplier = 360; // degrees for a drag across the whole screen
    float _pushed = 0;       // degrees that a finger has turned the object since the last frame
    float _spin = 0;         // degrees per second
};

/// The turntable, with one car on it.
class Garage_CarPlatform : public Component {
public:
    static constexpr int UNDEFINE_CAR_ID = -1;

    /// Creates a car for display only, in any scene: without sound, collisions or fight events.
    static Car_Player* CarCreate(int carId, Transform& carPlace);

    /// Turns the stand to show that car, even during another change. The first car appears immediately. Returns false if the car is
    /// selected already.
    bool TryChangeCar(int newCarID);

    void PlayAnimUpgradingCarByResources() { UpgradeCarAnimator->SetTrigger(AnimatorParams::IsOn); }
    void PlayAnimUpgradingCarByCards() { CardsUpgradeCarAnimator->SetTrigger(AnimatorParams::IsOn); }
    /// Call when the player has unlocked the displayed car.
    void UnlockedAnim() { LockedCarAnimator->SetBool(AnimatorParams::IsOn, false); }

    int VisibleCarId() const { return _currentCarID; }
    Car_Player* CarPlayer() const { return _carPlayer.Get(); }
    RigidBodyRotator& Rotator() const { return *_rigidBodyRotator; }

    Event<int> onCreatedCar; ///< raised when the car has its equipment; passes the car's id

    FIELDS_OF(Component, ShowAnimator, UpgradeCarAnimator, CardsUpgradeCarAnimator, LockedCarAnimator, CarPlace, _rigidBodyRotator)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    static constexpr float TimeToTurn = 0.4f; // seconds
    static constexpr float Dark = 0.4f;       // brightness of a car that isn't the player's

    void CarCreate(int carId);
    Routine ChangeCar(int newCarID);

    Ref<Animator> ShowAnimator, UpgradeCarAnimator, CardsUpgradeCarAnimator, LockedCarAnimator;
    Ref<Transform> CarPlace;
    Ref<RigidBodyRotator> _rigidBodyRotator;

    Ref<Car_Player> _carPlayer;
    int _currentCarID = UNDEFINE_CAR_ID;
    RoutineHandle _changing;
    float _light = 1; // brightness of the car
};
