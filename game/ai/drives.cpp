#include "game/ai/drives.h"

#include "engine/core/random.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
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

/// Two cars that steer at each other circle for ever. No way asks for much more than half a round, so whoever turns further
/// leaves its circle straight on.
bool AbstractNavMeshDriveAIController::LeavesCircle() {
    const Vec3 forward = CarMovable().Forward(), last = std::exchange(_lastForward, forward);
    if (_stepsStraightOn > 0) return --_stepsStraightOn > 0;
    const float turn = std::asin(std::clamp(last.z * forward.x - last.x * forward.z, -1.0f, 1.0f)) * RadToDeg;
    const bool isOtherWay = _turned * turn < 0 && std::abs(turn) > 0.5f;
    _turned = isOtherWay ? turn : _turned + turn;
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
    const float whichWay = forward.z * direction.x - forward.x * direction.z; // how far to the side it lies
    if (whichWay > _notTurnAmplitude) car.SetTurnLeft(true);
    else if (whichWay < -_notTurnAmplitude) car.SetTurnRight(true);
}

bool AbstractNavMeshDriveAIController::TryGetRandomPosAtGroundByNM(float radius, Vec3& point) const {
    Vec3 way;
    do way = {Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)};
    while (way.SqrLength() > 1);
    if (Navigation::NearestPoint(CarMovable().Position() + way * radius, radius, point)) return true;
    point = {};
    return false;
}
bool AbstractNavMeshDriveAIController::TryFindNewRandomTargetInRadiusByNM(float radius, Vec3& point) {
    return TryGetRandomPosAtGroundByNM(radius, point) && TryCalcPathToTarget(point);
}

namespace {
std::vector<DriveFollowTargetAI*> hunters;           // all there are, in the order in which they came
constexpr int Places = 3;                            // at the player's throat; one while he stands
constexpr float Throat = 2.9f;                       // units
constexpr float Inner = 6, Wider = 0.8f;             // the radius of the first who waits, and what each further one adds
constexpr float Room = 4;                            // to others of the pack
constexpr int Meal = 30, Patience = 150, Pause = 50; // steps
}

DriveFollowTargetAI::DriveFollowTargetAI(std::vector<ActorType> targetsType) : _targetsType(std::move(targetsType)) { hunters.push_back(this); }
DriveFollowTargetAI::~DriveFollowTargetAI() { std::erase(hunters, this); }

bool DriveFollowTargetAI::IsValidTarget() const { return IsValid(_targetActor); }

bool DriveFollowTargetAI::TakesTurns() const {
    if (!IsValidTarget() || _targetActor->CurrentActorType() != ActorType::Player) return false;
    const auto* own = dynamic_cast<const IActor*>(&CarMovable());
    return IsValid(own) && own->CurrentActorType() == ActorType::Enemy;
}
/// Of those who take turns at the same prey.
template<class Test> int DriveFollowTargetAI::CountFellows(Test test) const {
    return int(std::ranges::count_if(hunters, [&](const DriveFollowTargetAI* other) {
        return other != this && other->_targetActor.Get() == _targetActor.Get() && other->TakesTurns() && test(*other);
    }));
}
void DriveFollowTargetAI::TakeTurn() {
    const auto isBefore = [this](const DriveFollowTargetAI& other) { return other._attacks || (other._pause <= 0 && other._way < _way); };
    constexpr float Sprint = 14; // units
    if (!TakesTurns()) return Attack(false);
    const Body* prey = _targetActor->Rigidbody();
    const Vec3 velocity = prey ? prey->Velocity().Flat() : Vec3();
    _soon = TargetPosition() + velocity * 0.7f;
    _way = Distance(CarMovable().Position(), _soon);
    const int places = velocity.Length() > 3 ? Places : 1;
    if (!_attacks && _pause <= 0 && _way < Sprint && CountFellows(isBefore) < places) Attack(true);
}
void DriveFollowTargetAI::Attack(bool attacks) {
    if (std::exchange(_attacks, attacks) == attacks) return;
    _pause = Pause;
    _bites = _steps = 0;
    CarMovable().ShowAttack(attacks);
}
/// Bites for a while and makes room, unless it is itself between the teeth.
void DriveFollowTargetAI::Bite() {
    if (!_attacks) {
        --_pause;
        return;
    }
    if (DistToTarget < Throat) ++_bites;
    const bool isHeld = Dot(_targetActor->Forward(), (CarMovable().Position() - TargetPosition()).Normalized()) > 0.8f;
    const bool hasBitten = _bites >= Meal && !isHeld;
    if (hasBitten) CarMovable().JumpBack();
    if (hasBitten || ++_steps > Patience) Attack(false);
}
/// On, the way it goes, at a distance of its own; back where something stands in the way.
Vec3 DriveFollowTargetAI::Circle() const {
    const float radius = Inner + Wider * float(CountFellows([this](const DriveFollowTargetAI& other) { return other._way < _way; }));
    const Vec3 way = (CarMovable().Position() - _soon).Flat().Normalized(), forward = CarMovable().Forward();
    const float side = way.z * forward.x - way.x * forward.z < 0 ? -1 : 1;
    Vec3 drivable;
    for (const float angle : {40 * side, -40 * side})
        if (const Vec3 place = _soon + Quat::Euler(0, angle, 0) * way * radius; Navigation::NearestPoint(place, 1, drivable))
            return place - TargetPosition();
    return _soon + way * radius - TargetPosition();
}
Vec3 DriveFollowTargetAI::TargetPositionToDrive() const {
    return _isFindedTargetCorner || _attacks || !TakesTurns() ? FramesDrive::TargetPositionToDrive() : TargetPosition() + _circle;
}
void DriveFollowTargetAI::FindNearTarget() {
    const Vec3 own = CarMovable().Position();
    const auto isPrey = [&, team = OwnTeam()](const IActor* actor) {
        return TeamsUtility::IsOpponent(team, actor->Team()) && actor->IsActive() && Has(_targetsType, actor->CurrentActorType());
    };
    _targetActor = Nearest(FilterByDist(Filter(Fight::GetActors(), isPrey), own, Sight), own);
}
void DriveFollowTargetAI::Aim() {
    CalcCorner();
    FindFellows();
    _wayApart = WayApart();
    TakeTurn();
    if (!_attacks) _circle = Circle();
}
void DriveFollowTargetAI::FindFellows() {
    _near.clear();
    const auto* own = dynamic_cast<const IActor*>(&CarMovable());
    if (!own || own->CurrentActorType() == ActorType::Boss) return;
    const auto isFellow = [own](const IActor* actor) { return actor != own && actor->Team() == own->Team() && IsValid(actor); };
    for (IActor* fellow : FilterByDist(Filter(Fight::GetActors(), isFellow), own->Position(), Room)) _near.push_back(fellow);
}
Vec3 DriveFollowTargetAI::WayApart() const {
    constexpr float Reach = 4; // units
    const Vec3 place = CarMovable().Position();
    Vec3 way;
    if (Distance(place, TargetPosition()) < Reach) return way;
    for (const auto& fellow : _near) {
        const Vec3 apart = place - fellow->Position();
        way += apart.Normalized() * (1 - apart.Length() / Room);
    }
    return way;
}
void DriveFollowTargetAI::KeepClawsApart() const {
    constexpr float Claws = 2.3f, Push = 120; // units; units a second squared
    auto* own = _near.empty() ? nullptr : dynamic_cast<IActor*>(&CarMovable());
    if (!own || own->CurrentActorType() != ActorType::Enemy || !own->Rigidbody()) return;
    for (const auto& fellow : _near) {
        const Vec3 way = fellow ? (own->Position() - fellow->Position()).Flat() : Vec3();
        if (const float distance = way.Length(); distance > 0.01f && distance < Claws)
            own->Rigidbody()->AddForce(way * (Push * (1 / distance - 1 / Claws)), ForceMode::Acceleration);
    }
}
FramesRoutine DriveFollowTargetAI::Think() {
    for (;; co_yield 1) {
        _search.NextFrame();
        KeepClawsApart();
        if (IsValidTarget()) {
            _aim.NextFrame();
            DriveTo(*_targetActor);
            MeasureDistance();
            Bite();
            const Vec3 aim = TargetPositionToDrive(), place = CarMovable().Position();
            DriveCarToPos(aim + _wayApart * Distance(aim, place));
            const bool turnsAway = !_attacks && DistToTarget < Inner && Dot(CarMovable().Forward(), TargetPosition() - place) > 0;
            if (turnsAway && TakesTurns()) CarMovable().SetCanGo(false);
        } else {
            FindNearTarget();
            DriveCarToPos({});
        }
    }
}

Vec3 DriveAroundRadiusFollowTargetAI::TargetPositionToDrive() const {
    if (_isFindedTargetCorner) return DriveFollowTargetAI::TargetPositionToDrive();
    const Vec3 target = TargetPosition(), way = CarMovable().Position() - target;
    return way.Length() < 0.00001f ? target : target + way.Normalized() * RADIUS_AROUND_TARGET;
}

void DriveNearestBonusAI::Find() {
    const Vec3 own = CarMovable().Position();
    const auto isWanted = [this](const IBonus* bonus) { return bonus->IsActive() && Has(_bonusTypes, bonus->CurrentBonusType()); };
    _bonus = Nearest(FilterByDist(Filter(Fight::GetBonuses(), isWanted), own, Sight), own);
}
FramesRoutine DriveNearestBonusAI::Think() {
    for (;; co_yield 1) {
        _search.NextFrame();
        if (!IsValidTarget()) continue;
        _aim.NextFrame();
        DriveTo(*_bonus);
        MeasureDistance();
        DriveCarToPos(TargetPositionToDrive());
    }
}

void DriveEscapingAI::FindPlace() {
    CarMovable().Stop();
    Vec3 place;
    if (TryFindNewRandomTargetInRadiusByNM(_walkRadius, place)) DriveTo(place);
}
FramesRoutine DriveEscapingAI::Think() {
    for (;; co_yield 1) {
        _search.NextFrame();
        _aim.NextFrame();
        DriveCarToPos(TargetPositionToDrive());
        MeasureDistance();
    }
}

FramesRoutine DriveCivilAI::Think() {
    while (true) {
        CarMovable().Stop();
        co_yield std::max(1, Random::Range(_minCountFrameDelayCanGo, _maxCountFrameDelayCanGo));
        Vec3 place;
        while (!TryFindNewRandomTargetInRadiusByNM(_walkRadius, place)) co_yield 1;
        DriveTo(place);
        _isFindedTargetCorner = false;
        for (int step = 1; step <= 250; ++step) {
            if (step % 10 == 0) CalcCorner();
            DriveCarToPos(TargetPositionToDrive());
            MeasureDistance();
            co_yield 1;
        }
    }
}

void DriveAlternatorAI::LogicEveryFrame() {
    _aim.NextFrame();
    FramesDrive::LogicEveryFrame();
}
void DriveAlternatorAI::FindPlace() {
    Vec3 place;
    if (!TryFindNewRandomTargetInRadiusByNM(25, place)) return;
    DriveTo(place);
    CalcCorner();
}
FramesRoutine DriveAlternatorAI::Think() {
    while (true) {
        const Vec3 own = CarMovable().Position();
        _targetActor =
            Nearest(FilterByDist(
                        FilterByActorTypes(FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(OwnTeam())), _targetsType),
                        own, 100),
                    own);
        if (!_targetActor) {
            co_yield 50;
            continue;
        }
        _isShockedTarget = false;
        DriveTo(*_targetActor);
        while (!_isShockedTarget && IsValidTarget()) {
            DriveCarToPos(TargetPositionToDrive());
            co_yield 1;
        }
        FindPlace();
        _stroll.Reset();
        for (int step = 0; step < FRAMES_TO_WALKING; ++step) {
            _stroll.NextFrame();
            DriveCarToPos(TargetPositionToDrive());
            co_yield 1;
        }
        if (FRAMES_TO_WALKING <= 0) co_yield 1;
    }
}

DriveHUDController::DriveHUDController(IControlsOwner& hud) : _hud(&hud) {
    hud.onChengedControlls().Add(*this, [this](AbstractHUDController* controlls) { OnChengedControlls(controlls); });
    OnChengedControlls(hud.GetCurrentControlls());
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
    if (std::exchange(_curentControlls, controlls) != controlls) _isPressedTurnLeft = _isPressedTurnRight = false; // the old pads tell no more
    if (!controlls) return;
    controlls->onPressTurnLeft.Add(*this, [this](bool state) { _isPressedTurnLeft = state; });
    controlls->onPressTurnRight.Add(*this, [this](bool state) { _isPressedTurnRight = state; });
    controlls->onPressUseBomb.Add(*this, [this](bool state) {
        if (state && _isRunning && Player()) Player()->TryUseBomb();
    });
    controlls->onPressUseTurbo.Add(*this, [this](bool state) {
        if (state && _isRunning && Player()) Player()->TryUseTurbo();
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
