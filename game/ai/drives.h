#pragma once

#include "game/contracts/cars.h"
#include "game/contracts/hud.h"

/// Base of drives that find a path on the navigation mesh and steer along it.
class AbstractNavMeshDriveAIController : public AbstractDrive {
public:
    /// Returns the point to steer toward: the corner found on the path, or the target itself if there is none.
    virtual Vec3 TargetPositionToDrive() const { return _isFindedTargetCorner ? _targetCornerPos : TargetPosition(); }
    bool TryCalcPathToTarget(Vec3 target);
    /// Sets `corner` to a point a few units ahead on the path to the target. If the path is straight or there is none, returns false
    /// and sets `corner` to the target.
    bool TryCalcCornerPositionToTarget(Vec3 target, Vec3& corner);
    /// Steers toward a point for one physics step. The car doesn't turn if the point is straight behind it. If it has been driving in a
    /// circle, it drives straight on for a second.
    void DriveCarToPos(Vec3 point);
    bool TryGetRandomPosAtGroundByNM(float radius, Vec3& point) const;
    /// Finds a random point that can be reached, and the path to it.
    bool TryFindNewRandomTargetInRadiusByNM(float radius, Vec3& point);

protected:
    static constexpr float Sight = 100; // how far a car looks for opponents and bonuses, in units

    void DriveTo(IReadOnlyPosition& target) {
        if (_targetToDrive != &target) _targetToDrive = &target; // called every physics step; assigning a `Ref` costs more than comparing
    }
    void DriveTo(Vec3 position) {
        _targetToDrive = nullptr;
        _destination = position;
    }
    Vec3 TargetPosition() const { return _targetToDrive ? _targetToDrive->Position() : _destination; }
    void CalcCorner() { TryCalcCornerPositionToTarget(TargetPosition(), _targetCornerPos); }
    void MeasureDistance() { DistToTarget = Distance(CarMovable().Position(), TargetPosition()); }
    Teams OwnTeam() const;

    bool _isFindedTargetCorner = false;

private:
    bool LeavesCircle();

    static constexpr float _notTurnAmplitude = 0.3f, _radiusToFindNearestPoint = 3;
    static constexpr size_t _minCornersToTarget_2 = 2;

    Ref<IReadOnlyPosition> _targetToDrive;
    Vec3 _destination; // where to drive while `_targetToDrive` is null; initially the center of the level
    Vec3 _targetCornerPos;
    std::vector<Vec3> _path;
    Vec3 _lastForward;
    float _turned = 0; // degrees turned since the last change of direction
    int _stepsStraightOn = 0;
};

/// Base of drives that think before each physics step.
class SteppedDrive : public AbstractNavMeshDriveAIController {
public:
    void Run() override { _isRunning = true; }
    void Stop() override { _isRunning = false; }
    void LogicEveryFrame() override {
        if (_isRunning) Think();
    }

protected:
    virtual void Think() = 0;

private:
    bool _isRunning = false;
};

/// Hunts the nearest opponent.
class DriveFollowTargetAI : public SteppedDrive {
public:
    explicit DriveFollowTargetAI(std::vector<ActorType> targetsType) : _targetsType(std::move(targetsType)) {}
    bool IsValidTarget() const;

protected:
    void Think() override;
    /// Called every tenth physics step while there is a target.
    virtual void Aim() { CalcCorner(); }
    const IActor* Target() const { return _targetActor.Get(); }

private:
    void FindNearTarget();

    std::vector<ActorType> _targetsType;
    Ref<IActor> _targetActor;
    int _steps = 0, _stepsWithTarget = 0;
};

/// Hunts the nearest opponent, but keeps a fixed distance.
class DriveAroundRadiusFollowTargetAI : public DriveFollowTargetAI {
public:
    DriveAroundRadiusFollowTargetAI(std::vector<ActorType> targetsType, float radius)
        : DriveFollowTargetAI(std::move(targetsType)), RADIUS_AROUND_TARGET(radius) {}
    Vec3 TargetPositionToDrive() const override;

private:
    const float RADIUS_AROUND_TARGET;
};

/// Drives to the nearest bonus. Does nothing while there is none.
class DriveNearestBonusAI : public SteppedDrive {
public:
    explicit DriveNearestBonusAI(std::vector<Contracts::CollectibleObject::Types> bonusTypes) : _bonusTypes(std::move(bonusTypes)) {}
    bool IsValidTarget() const { return _bonus && _bonus->IsActive(); }

protected:
    void Think() override;

private:
    void Find();

    std::vector<Contracts::CollectibleObject::Types> _bonusTypes;
    Ref<IBonus> _bonus;
    int _steps = 0, _stepsWithTarget = 0;
};

/// Drives toward a new random point every five seconds, without a pause.
class DriveEscapingAI : public SteppedDrive {
public:
    explicit DriveEscapingAI(float walkRadius) : _walkRadius(walkRadius) {}
    void SetWalkRadius(float radius) { _walkRadius = radius; }

protected:
    void Think() override;

private:
    void FindPlace();

    float _walkRadius;
    int _steps = 0;
};

/// Drives toward a random point for five seconds, stands still for a while, and repeats.
class DriveCivilAI : public SteppedDrive {
public:
    void SetWalkRadius(float radius) { _walkRadius = radius; }
    /// Sets for how many physics steps the car stands still: a random number from `min` to `max`, excluding `max`.
    void SetCountRangeFrameToDelayCanGo(int min, int max) {
        _minCountFrameDelayCanGo = std::max(1, min);
        _maxCountFrameDelayCanGo = max;
    }

protected:
    void Think() override;

private:
    static constexpr int StepsToDrive = 250;

    float _walkRadius = 15;
    int _minCountFrameDelayCanGo = 50, _maxCountFrameDelayCanGo = 150;
    int _step = StepsToDrive; // physics steps driven so far; below 0: steps left to stand still
};

/// Chases an opponent, shocks it, and then drives around at random while the shocker reloads.
class DriveAlternatorAI : public SteppedDrive {
public:
    DriveAlternatorAI(std::vector<ActorType> targetsType, int framesToWalking)
        : _targetsType(std::move(targetsType)), FRAMES_TO_WALKING(framesToWalking) {}
    void OnShocked() { _isShockedTarget = true; }
    bool IsValidTarget() const { return _targetActor && _targetActor->IsActive(); }
    void LogicEveryFrame() override;

protected:
    void Think() override;

private:
    bool FindTarget();
    void FindPlace();
    void Walk();

    std::vector<ActorType> _targetsType;
    const int FRAMES_TO_WALKING;
    Ref<IActor> _targetActor;
    bool _isChasing = false, _isShockedTarget = false;
    int _steps = 0, _stepsToSearch = 0, _stepsToWalk = 0;
};

/// Steers the player's car with the buttons on the screen. Pressing both turn buttons makes the car reverse.
class DriveHUDController : public AbstractDrive {
public:
    explicit DriveHUDController(IControlsOwner& hud);
    ~DriveHUDController() override;
    void Run() override { _isRunning = true; }
    void Stop() override { _isRunning = false; }
    void LogicEveryFrame() override;

private:
    void OnChengedControlls(AbstractHUDController* controlls);
    void TryUnsubscribesEvents();
    ICarPlayer* Player() const;

    AbstractHUDController* _curentControlls = nullptr; // destroyed with the HUD, so only valid while `_hud` is
    Ref<IControlsOwner> _hud;
    bool _isPressedTurnLeft = false, _isPressedTurnRight = false, _isRunning = false;
};
