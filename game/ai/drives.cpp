#include "game/ai/drives.h"

#include "engine/core/random.h"
#include "engine/navigation/navigation.h"
#include "game/contracts/fight.h"
#include "game/foundation/entities_enurable_handler.h"

using namespace EntitiesEnurableHandler;

INTERFACE(IControlsOwner)

Teams AbstractNavMeshDriveAIController::OwnTeam() const {
    const auto* actor = dynamic_cast<const IActor*>(&CarMovable());
    return actor ? actor->Team() : Teams::Undefined;
}

bool AbstractNavMeshDriveAIController::TryCalcPathToTarget(Vec3 target) {
    Vec3 start;
    return Navigation::NearestPoint(CarMovable().Position(), _radiusToFindNearestPoint, start) &&
           Navigation::FindPath(start, target, _path) != Navigation::PathStatus::None;
}
bool AbstractNavMeshDriveAIController::TryCalcCornerPositionToTarget(Vec3 target, Vec3& corner) {
    _isFindedTargetCorner = TryCalcPathToTarget(target) && _path.size() > _minCornersToTarget_2;
    corner = _isFindedTargetCorner ? _path[_minCornersToTarget_2] : target;
    return _isFindedTargetCorner;
}

/// Two cars that steer at each other would circle forever. No path needs a turn much beyond 180 degrees, so a car that turns further
/// drives straight on for a while. Returns true during that time.
bool AbstractNavMeshDriveAIController::LeavesCircle() {
    const Vec3 forward = CarMovable().Forward(), last = std::exchange(_lastForward, forward);
    if (_stepsStraightOn > 0) return --_stepsStraightOn > 0;
    const float angle = std::asin(std::clamp(last.z * forward.x - last.x * forward.z, -1.0f, 1.0f)) * RadToDeg;
    const bool isOtherWay = _turned * angle < 0 && std::abs(angle) > 0.5f;
    _turned = isOtherWay ? angle : _turned + angle;
    if (std::abs(_turned) < 220) return false;
    _turned = 0;
    _stepsStraightOn = 50;
    return true;
}
void AbstractNavMeshDriveAIController::DriveCarToPos(Vec3 point) {
    ICarMovable& car = CarMovable();
    car.SetCanGo(true);
    car.SetTurnLeft(false);
    car.SetTurnRight(false);
    if (!car.CanTurn() || LeavesCircle()) return;
    const Vec3 direction = car.Position() - point, forward = car.Forward();
    const float whichWay = forward.z * direction.x - forward.x * direction.z; // sideways offset of the point, positive on the left
    if (whichWay > _notTurnAmplitude) car.SetTurnLeft(true);
    else if (whichWay < -_notTurnAmplitude) car.SetTurnRight(true);
}

bool AbstractNavMeshDriveAIController::TryGetRandomPosAtGroundByNM(float radius, Vec3& point) const {
    Vec3 offset;
    do offset = {Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)};
    while (offset.SqrLength() > 1);
    if (Navigation::NearestPoint(CarMovable().Position() + offset * radius, radius, point)) return true;
    point = {};
    return false;
}
bool AbstractNavMeshDriveAIController::TryFindNewRandomTargetInRadiusByNM(float radius, Vec3& point) {
    return TryGetRandomPosAtGroundByNM(radius, point) && TryCalcPathToTarget(point);
}

bool DriveFollowTargetAI::IsValidTarget() const { return IsValid(_targetActor); }
void DriveFollowTargetAI::FindNearTarget() {
    const Vec3 own = CarMovable().Position();
    const auto isPrey = [&, team = OwnTeam()](const IActor* actor) {
        return TeamsUtility::IsOpponent(team, actor->Team()) && actor->IsActive() && Has(_targetsType, actor->CurrentActorType());
    };
    _targetActor = Nearest(FilterByDist(Filter(Fight::GetActors(), isPrey), own, Sight), own);
}
void DriveFollowTargetAI::Think() {
    if (++_steps % 10 == 0) FindNearTarget();
    if (!IsValidTarget()) {
        FindNearTarget();
        if (IsValidTarget())
            DistToTarget = Distance(CarMovable().Position(), _targetActor->Position()); // if it stayed at -1, the attack sound would play
        return DriveCarToPos({});
    }
    if (++_stepsWithTarget % 10 == 0) Aim();
    DriveTo(*_targetActor);
    MeasureDistance();
    DriveCarToPos(TargetPositionToDrive());
}

Vec3 DriveAroundRadiusFollowTargetAI::TargetPositionToDrive() const {
    if (_isFindedTargetCorner) return DriveFollowTargetAI::TargetPositionToDrive();
    const Vec3 target = TargetPosition(), offset = CarMovable().Position() - target;
    return offset.Length() < 0.00001f ? target : target + offset.Normalized() * RADIUS_AROUND_TARGET;
}

void DriveNearestBonusAI::Find() {
    const Vec3 own = CarMovable().Position();
    const auto isWanted = [this](const IBonus* bonus) { return bonus->IsActive() && Has(_bonusTypes, bonus->CurrentBonusType()); };
    _bonus = Nearest(FilterByDist(Filter(Fight::GetBonuses(), isWanted), own, Sight), own);
}
void DriveNearestBonusAI::Think() {
    if (++_steps % 10 == 0) Find();
    if (!IsValidTarget()) return;
    if (++_stepsWithTarget % 10 == 0) CalcCorner();
    DriveTo(*_bonus);
    MeasureDistance();
    DriveCarToPos(TargetPositionToDrive());
}

void DriveEscapingAI::FindPlace() {
    CarMovable().Stop();
    Vec3 point;
    if (TryFindNewRandomTargetInRadiusByNM(_walkRadius, point)) DriveTo(point);
}
void DriveEscapingAI::Think() {
    ++_steps;
    if (_steps % 250 == 0) FindPlace();
    if (_steps % 10 == 0) CalcCorner();
    DriveCarToPos(TargetPositionToDrive());
    MeasureDistance();
}

void DriveCivilAI::Think() {
    if (_step == StepsToDrive) {
        CarMovable().Stop();
        _step = -std::max(1, Random::Range(_minCountFrameDelayCanGo, _maxCountFrameDelayCanGo));
        return;
    }
    if (_step < 0 && ++_step < 0) return;
    if (_step == 0) {
        Vec3 point;
        if (!TryFindNewRandomTargetInRadiusByNM(_walkRadius, point)) return;
        DriveTo(point);
        _isFindedTargetCorner = false;
    }
    if (++_step % 10 == 0) CalcCorner();
    DriveCarToPos(TargetPositionToDrive());
    MeasureDistance();
}

void DriveAlternatorAI::LogicEveryFrame() {
    if (++_steps % 5 == 0) CalcCorner();
    SteppedDrive::LogicEveryFrame();
}
void DriveAlternatorAI::FindPlace() {
    Vec3 point;
    if (!TryFindNewRandomTargetInRadiusByNM(25, point)) return;
    DriveTo(point);
    CalcCorner();
}
bool DriveAlternatorAI::FindTarget() {
    const Vec3 own = CarMovable().Position();
    auto opponents = FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(OwnTeam()));
    _targetActor = Nearest(FilterByDist(FilterByActorTypes(opponents, _targetsType), own, Sight), own);
    if (!_targetActor) return false;
    DriveTo(*_targetActor);
    return true;
}
void DriveAlternatorAI::Walk() {
    if ((FRAMES_TO_WALKING - --_stepsToWalk) % 100 == 0) FindPlace();
    DriveCarToPos(TargetPositionToDrive());
}
void DriveAlternatorAI::Think() {
    if (_stepsToSearch > 0 && --_stepsToSearch > 0) return;
    if (_stepsToWalk > 0) return Walk();
    if (!_isChasing) {
        _isShockedTarget = false;
        _isChasing = FindTarget();
        if (!_isChasing) {
            _stepsToSearch = 50;
            return;
        }
    }
    if (!_isShockedTarget && IsValidTarget()) return DriveCarToPos(TargetPositionToDrive());
    _isChasing = false;
    FindPlace();
    _stepsToWalk = FRAMES_TO_WALKING;
    if (_stepsToWalk > 0) Walk();
}

DriveHUDController::DriveHUDController(IControlsOwner& hud) : _hud(&hud) {
    hud.onChengedControlls().Add(*this, [this](AbstractHUDController* controlls) { OnChengedControlls(controlls); });
    OnChengedControlls(hud.GetCurrentControls());
}
DriveHUDController::~DriveHUDController() { TryUnsubscribesEvents(); }

void DriveHUDController::TryUnsubscribesEvents() {
    if (!_hud || !_curentControlls) return;
    for (auto* event : {&_curentControlls->onPressTurnLeft, &_curentControlls->onPressTurnRight, &_curentControlls->onPressUseBomb,
                        &_curentControlls->onPressUseTurbo})
        event->Remove(*this);
}
void DriveHUDController::OnChengedControlls(AbstractHUDController* controlls) {
    TryUnsubscribesEvents();
    if (std::exchange(_curentControlls, controlls) != controlls)
        _isPressedTurnLeft = _isPressedTurnRight = false; // the player has switched to other buttons: the old ones won't report their release
    if (!controlls) return;
    controlls->onPressTurnLeft.Add(*this, [this](bool state) { _isPressedTurnLeft = state; });
    controlls->onPressTurnRight.Add(*this, [this](bool state) { _isPressedTurnRight = state; });
    controlls->onPressUseBomb.Add(*this, [this](bool state) {
        if (state && _isRunning && Player()) Player()->TryUseBomb();
    });
    controlls->onPressUseTurbo.Add(*this, [this](bool state) {
        if (state && _isRunning && Player()) Player()->PressTurbo();
    });
}
ICarPlayer* DriveHUDController::Player() const { return dynamic_cast<ICarPlayer*>(&CarMovable()); }

void DriveHUDController::LogicEveryFrame() {
    if (!_isRunning) return;
    ICarMovable& car = CarMovable();
    car.IsPressedTurnLeft = _isPressedTurnLeft;
    car.IsPressedTurnRight = _isPressedTurnRight;
    if (_isPressedTurnLeft && _isPressedTurnRight) {
        car.MoveBack();
        return;
    }
    car.SetTurnLeft(_isPressedTurnLeft);
    car.SetTurnRight(_isPressedTurnRight);
    car.MoveForward();
}
