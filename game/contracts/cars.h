#pragma once

#include "game/contracts/actors.h"
#include "game/contracts/enum_forwards.h"

#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

/// The controls of a car, used by its `AbstractDrive`. The car applies them in the same physics step.
class ICarMovable : public virtual IReadOnlyTransform {
public:
    virtual float MaxSpeedStat() const = 0; ///< top speed in units per second; squared, except for trains
    virtual bool CanGo() const = 0;
    virtual void SetCanGo(bool can) = 0;
    virtual bool CanTurn() const = 0;
    virtual void SetCanTurn(bool can) = 0;
    virtual bool OnGround() const = 0;
    virtual bool OnGroundOnCar() const = 0;
    virtual void SetTurnLeft(bool turn) = 0;
    virtual void SetTurnRight(bool turn) = 0;
    virtual void MoveForward() = 0;
    virtual void MoveBack() = 0; ///< only player cars can reverse
    virtual void Stop() = 0;
    virtual void ShowAttack(bool) {} ///< shows a warning while the car attacks
    virtual void JumpBack() {}       ///< jumps away from a bitten victim

    bool IsPressedTurnLeft = false, IsPressedTurnRight = false;
};

/// Steers one car. Never reused once stopped.
class AbstractDrive : public Tracked {
public:
    CLASS_ENUM(Type, none = -1, dontAnyThink, hudController, civilAI = 100, followTargetAI, listOfPointsAI, escapingAI, aroundRadiusFollowTargetAI,
               takeTurnsAI, trainPoints = 200, alternator = 300)

    void SetCarMovable(ICarMovable* car) { _car = car; }
    ICarMovable& CarMovable() const { return *_car; }
    virtual void Run() = 0;
    /// Called before each physics step of the car.
    virtual void LogicEveryFrame() = 0;
    virtual void Stop() = 0;

    float DistToTarget = -1; ///< distance to the target; -1 if not measured

private:
    Ref<ICarMovable> _car;
};

/// A drive that does nothing. Every car starts with it.
class DriveDontDoAnyThink : public AbstractDrive {
public:
    void Run() override {}
    void LogicEveryFrame() override {}
    void Stop() override {}
};

class ICar {
public:
    virtual ~ICar() = default;
    /// Returns the class of the current drive.
    virtual const std::type_info& DriveType() const = 0;
    /// Sets the drive without starting it.
    virtual void SetDriveController(std::shared_ptr<AbstractDrive> drive) = 0;
};

/// The abilities of a player's car that buttons, keys and the AI can use.
class ICarPlayer {
public:
    virtual ~ICarPlayer() = default;
    virtual float CurrentTurbo() const = 0; ///< 0 to 100
    virtual float MaxTurbo() const = 0;
    virtual int CurrentBombCount() const = 0;
    virtual bool TryUseTurbo() = 0;
    virtual void PressTurbo() { TryUseTurbo(); }
    virtual bool TryUseBomb() = 0;
};

/// The part of a car that its equipment can read and change.
class IEquipmentable {
public:
    virtual ~IEquipmentable() = default;
    virtual float CurrentHP() const = 0;
    virtual float StartHP() const = 0;
    virtual void AddBomb(int quantity) = 0;
    virtual void AddMedkitHp(float points) = 0;
    virtual void SetSpeedGadget(float percent) = 0;
    virtual void TurboAdd(float count) = 0;
};

class IReviveble : public virtual ITransform, public virtual IGameObject {
public:
    virtual Event<IActor&>& onDead() = 0;
    virtual Event<IReviveble&>& onRevived() = 0;
    virtual void Revive() = 0;
};

class IDecelerable {
public:
    virtual ~IDecelerable() = default;
    /// Lowers the car's top speed by `deltaSpeed` until `DisableDeceleration` is called.
    virtual void DoDeceleration(float deltaSpeed) = 0;
    virtual void DisableDeceleration() = 0;
};

class IShockable {
public:
    virtual ~IShockable() = default;
    /// Stops the car for `sec` seconds, dealing `dmg` each frame.
    virtual void Shock(float sec, float dmg, const Weapon& by = {}) = 0;
};
class IFlamable {
public:
    virtual ~IFlamable() = default;
    virtual void Flame(float time, float dmg, Pool::GFXs flame, const Weapon& by = {}) = 0;
};
