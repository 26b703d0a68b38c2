#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "game/contracts/fight.h"
#include "game/weapons/hits.h"

#include <functional>

class BarSystem;

class Car_Player;

/// An object that the player's car picks up, carries on its roof and delivers. The car can carry only one at a time.
class CarriedObject : public Component, public IImmovable {
public:
    /// Makes the object leap from the car to `target`, in extreme slow motion, then calls `onArrived`.
    void BringTo(Transform& target, std::function<void()> onArrived);
    bool IsTaken() const { return _isTaken; }

    std::string sound;    ///< played when it's picked up
    float sizeOnRoof = 1; ///< scale on the car's roof
    FIELDS_OF(Component, sound, sizeOnRoof)

protected:
    void OnTriggerEnter(Collider& other) override;
    void OnDisabled() override { EndLeap(); }

private:
    Routine FlyToRoof(Ref<Car_Player> car);
    Routine Leap(Ref<Transform> target, std::function<void()> onArrived);
    void EndLeap();
    /// Places the object on an arc from `from` to `target`, at `fraction` of its length, from 0 to 1.
    void FlyTo(const Transform& target, const Pose& from, float fraction);

    bool _isTaken = false, _isLeaping = false;
    Fight::Hold _leap;
    RoutineHandle _flight;
};

/// A canister of fuel for a friend's helicopter.
class Canister : public CarriedObject {
public:
    FIELDS_OF(CarriedObject)
};

/// The key that calls the helicopter. Dropped by a dying enemy; can be picked up once it's on the ground.
class CardKeyObject : public CarriedObject {
public:
    FIELDS_OF(CarriedObject)

protected:
    void OnFirstFrame() override { Start(Drop()); }

private:
    Routine Drop();
};

/// A friend's helicopter without fuel. Takes off when it has received its last canister.
class FriendCopter_ForMissionGas_HelpFriend : public Component {
public:
    /// Sets how many canisters the helicopter needs.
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
    float _climb = 0; // climbing speed in units per second
};

/// The control panel to which the player brings the card key. A helicopter then fetches the player's car, which wins the level.
class FinishHeliportControlPanel : public Component {
public:
    Event<> onUnlock; ///< the key is in the panel
    Event<> onFinish; ///< the helicopter has fetched the car
    FIELDS_OF(Component, pointCardKey, shauts)

protected:
    void OnFirstFrame() override { shauts->SetBool("is_WAIT", true); }
    void OnTriggerStay(Collider& other) override;

private:
    Routine Finish();

    Ref<Transform> pointCardKey;
    Ref<Animator> shauts; ///< a speech bubble above the panel
};
