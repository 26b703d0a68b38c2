#pragma once

#include "game/actors/car_player.h"
#include "game/ui/panel.h"

/// Turns what it is on: the side under the finger follows the finger, and when it is let go the turn runs out within a second.
class RigidBodyRotator : public Component {
public:
    /// `torque.y` is the finger's way, turned round, as a share of the picture.
    void AddTorque(Vec2 torque) { _pushed += torque.y * _multiplier; }
    FIELDS_OF(Component, _multiplier)

protected:
    void OnFrame() override;

private:
    float _multiplier = 360; // degrees for a drag over the whole picture
    float _pushed = 0;       // degrees since the last frame
    float _spin = 0;         // degrees a second
};

/// The turntable, with one car on it.
class Garage_CarPlatform : public Component {
public:
    static constexpr int UNDEFINE_CAR_ID = -1;

    /// A car that only stands there to be looked at: nothing of it sounds, collides, or tells of a fight. For any scene.
    static Car_Player* CarCreate(int carId, Transform& carPlace);

    /// Turns the stand over to the next car, also in the middle of another change; the first one is there at once. False when it
    /// stands there already.
    bool TryChangeCar(int newCarID);

    void PlayAnimUpgradingCarByResources() { UpgradeCarAnimator->SetTrigger(AnimatorParams::IsOn); }
    void PlayAnimUpgradingCarByCards() { CardsUpgradeCarAnimator->SetTrigger(AnimatorParams::IsOn); }
    /// The car that is shown has become the player's.
    void UnlockedAnim() { LockedCarAnimator->SetBool(AnimatorParams::IsOn, false); }

    int VisibleCarId() const { return _currentCarID; }
    Car_Player* CarPlayer() const { return _carPlayer.Get(); }
    RigidBodyRotator& Rotator() const { return *_rigidBodyRotator; }

    Event<int> onCreatedCar; ///< with its id; what it carries is mounted then

    FIELDS_OF(Component, ShowAnimator, UpgradeCarAnimator, CardsUpgradeCarAnimator, LockedCarAnimator, CarPlace, _rigidBodyRotator)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    static constexpr float TimeToTurn = 0.4f; // seconds
    static constexpr float Dark = 0.4f;       // the light on a car that isn't the player's

    void CarCreate(int carId);
    Routine ChangeCar(int newCarID);

    Ref<Animator> ShowAnimator, UpgradeCarAnimator, CardsUpgradeCarAnimator, LockedCarAnimator;
    Ref<Transform> CarPlace;
    Ref<RigidBodyRotator> _rigidBodyRotator;

    Ref<Car_Player> _carPlayer;
    int _currentCarID = UNDEFINE_CAR_ID;
    RoutineHandle _changing;
    float _light = 1; // on the car
};
