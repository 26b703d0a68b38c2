#pragma once

#include "game/contracts/cars.h"
#include "game/contracts/hud.h"

/// Finds its way over the navigation mesh and steers along it.
class AbstractNavMeshDriveAIController : public AbstractDrive {
public:
    /// The corner it aims at, else the target itself.
    virtual Vec3 TargetPositionToDrive() const { return _isFindedTargetCorner ? _targetCornerPos : TargetPosition(); }
    bool TryCalcPathToTarget(Vec3 target);
    /// The third corner of the way: a car skips the first bend. False, and the target itself, on short ways.
    bool TryCalcCornerPositionToTarget(Vec3 target, Vec3& corner);
    /// One step towards a point. It never turns to what is straight behind, and leaves a circle after two seconds.
    void DriveCarToPos(Vec3 point);
    bool TryGetRandomPosAtGroundByNM(float radius, Vec3& point) const;
    /// One that can be reached.
    bool TryFindNewRandomTargetInRadiusByNM(float radius, Vec3& point);

protected:
    static constexpr float Sight = 100; // units

    void DriveTo(IReadOnlyPosition& thing) {
        if (_targetToDrive != &thing) _targetToDrive = &thing; // told in every step
    }
    void DriveTo(Vec3 place) {
        _targetToDrive = nullptr;
        _place = place;
    }
    Vec3 TargetPosition() const { return _targetToDrive ? _targetToDrive->Position() : _place; }
    void CalcCorner() { TryCalcCornerPositionToTarget(TargetPosition(), _targetCornerPos); }
    void MeasureDistance() { DistToTarget = Distance(CarMovable().Position(), TargetPosition()); }
    Teams OwnTeam() const;

    bool _isFindedTargetCorner = false;

private:
    bool LeavesCircle();

    static constexpr float _notTurnAmplitude = 0.3f, _radiusToFindNearestPoint = 3;
    static constexpr size_t _minCornersToTarget_2 = 2;

    Ref<IReadOnlyPosition> _targetToDrive;
    Vec3 _place; // the middle of the level at first
    Vec3 _targetCornerPos;
    std::vector<Vec3> _path;
    Vec3 _lastForward;
    float _turned = 0; // degrees, since it last turned the other way
    int _stepsStraightOn = 0;
};

/// A drive that thinks before each physics step.
class FramesDrive : public AbstractNavMeshDriveAIController {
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
class DriveFollowTargetAI : public FramesDrive {
public:
    explicit DriveFollowTargetAI(std::vector<ActorType> targetsType) : _targetsType(std::move(targetsType)) {}
    bool IsValidTarget() const;

protected:
    void Think() override;
    /// Every tenth step on the way to somebody.
    virtual void Aim() { CalcCorner(); }
    const IActor* Target() const { return _targetActor.Get(); }

private:
    void FindNearTarget();

    std::vector<ActorType> _targetsType;
    Ref<IActor> _targetActor;
    int _steps = 0, _stepsWithTarget = 0;
};

/// Keeps a little away from its prey.
class DriveAroundRadiusFollowTargetAI : public DriveFollowTargetAI {
public:
    DriveAroundRadiusFollowTargetAI(std::vector<ActorType> targetsType, float radius)
        : DriveFollowTargetAI(std::move(targetsType)), RADIUS_AROUND_TARGET(radius) {}
    Vec3 TargetPositionToDrive() const override;

private:
    const float RADIUS_AROUND_TARGET;
};

/// Fetches the nearest bonus; without one it leaves the car as it is.
class DriveNearestBonusAI : public FramesDrive {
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

/// Runs from one place to another, without a rest.
class DriveEscapingAI : public FramesDrive {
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

/// Drives five seconds towards some place, stands a while, and so on.
class DriveCivilAI : public FramesDrive {
public:
    void SetWalkRadius(float radius) { _walkRadius = radius; }
    /// Steps; the maximum doesn't come out.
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
    int _step = StepsToDrive; // of its way; below 0 the steps that it still stands
};

/// Drives at somebody until it has shocked him, then strolls while its shocker reloads.
class DriveAlternatorAI : public FramesDrive {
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

/// What the player presses on the screen. Both turn buttons together drive backwards.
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

    AbstractHUDController* _curentControlls = nullptr; // gone with the HUD, which tells so before
    Ref<IControlsOwner> _hud;
    bool _isPressedTurnLeft = false, _isPressedTurnRight = false, _isRunning = false;
};
