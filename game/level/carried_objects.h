#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "game/contracts/fight.h"
#include "game/weapons/hits.h"

#include <functional>

class BarSystem;

class Car_Player;

/// A thing that the player's car takes onto its roof, one at a time, and brings to somebody.
class CarriedObject : public Component, public IImmovable {
public:
    /// Leaps there from the car while time nearly stands still, and tells when it has arrived.
    void BringTo(Transform& place, std::function<void()> onArrived);
    bool IsTaken() const { return _isTaken; }

    std::string sound;    ///< when it is taken
    float sizeOnRoof = 1; ///< of its own
    FIELDS_OF(Component, sound, sizeOnRoof)

protected:
    void OnTriggerEnter(Collider& other) override;
    void OnDisabled() override { EndLeap(); }

private:
    Routine FlyToRoof(Ref<Car_Player> car);
    Routine Leap(Ref<Transform> place, std::function<void()> onArrived);
    void EndLeap();
    /// One frame of a bow from where it was.
    void FlyTo(const Transform& place, const Pose& from, float share);

    bool _isTaken = false, _isLeaping = false;
    Fight::Hold _leap;
    RoutineHandle _flight;
};

/// Fuel for a friend.
class Canister : public CarriedObject {
public:
    FIELDS_OF(CarriedObject)
};

/// Calls the helicopter. An enemy loses it when he dies: it is thrown, and can be taken when it lies.
class CardKeyObject : public CarriedObject {
public:
    FIELDS_OF(CarriedObject)

protected:
    void OnFirstFrame() override { Start(Drop()); }

private:
    Routine Drop();
};

/// A friend out of fuel: his rotor stands. Each canister counts; with the last one he takes off.
class FriendCopter_ForMissionGas_HelpFriend : public Component {
public:
    /// Takes so many canisters from now on.
    void WaitForFuel(float canisters) { _maxFuel = canisters; }
    Event<> onRefuel;
    FIELDS_OF(Component, barSystem, art)

protected:
    void OnFirstFrame() override;
    void OnTriggerStay(Collider& other) override;
    void OnFrame() override;

private:
    void Refuel();

    Ref<class BarSystem> barSystem;
    Ref<Transform> art;
    float _currentFuel = 0, _maxFuel = 0;
    float _climb = 0; // units a second
};

/// Asks for the card key. Once it has that, the helicopter fetches the car: that wins the level.
class FinishHeliportControlPanel : public Component {
public:
    Event<> onFinish;
    FIELDS_OF(Component, pointCardKey, shauts)

protected:
    void OnFirstFrame() override { shauts->SetBool("is_WAIT", true); }
    void OnTriggerStay(Collider& other) override;

private:
    Routine Finish();

    Ref<Transform> pointCardKey;
    Ref<Animator> shauts; ///< a bubble over it
};
