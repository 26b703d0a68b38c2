#include "game/ai/drive_take_turns.h"

#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "game/contracts/fight.h"
#include "game/foundation/entities_enurable_handler.h"

using namespace EntitiesEnurableHandler;

namespace {
std::vector<DriveTakeTurnsAI*> pack; // all drives of this class, oldest first

constexpr int Places = 3;                            // largest number of attackers at a time; only one if the player stands still
constexpr float Standing = 3;                        // units per second; anything slower counts as standing still
constexpr float Sprint = 14, Throat = 2.9f;          // distances from the player in units: where an attack starts, and where biting starts
constexpr float Inner = 6, Wider = 0.8f;             // radius of the innermost circle around the player, and the gap to the next, in units
constexpr float Room = 4,                            // units; cars closer together than this steer apart
    Claws = 2.8f, Boss = 3.6f;                       // units; cars closer than this to another car, or to a boss, are pushed away
constexpr float Push = 120;                          // scales the acceleration that pushes cars away from each other
constexpr int Arrival = 200;                         // physics steps from joining the level to the first attack
constexpr int Meal = 30, Patience = 150, Pause = 50; // physics steps: spent biting, longest attack, pause between attacks
constexpr int Rest = 125; // physics steps for which the last invader stands still after biting, since it turns as tightly as the player
}

DriveTakeTurnsAI::DriveTakeTurnsAI(std::vector<ActorType> targetsType) : DriveFollowTargetAI(std::move(targetsType)), _pause(Arrival) {
    pack.push_back(this);
}
DriveTakeTurnsAI::~DriveTakeTurnsAI() { std::erase(pack, this); }

void DriveTakeTurnsAI::Run() {
    _car = dynamic_cast<IActor*>(&CarMovable());
    DriveFollowTargetAI::Run();
}

void DriveTakeTurnsAI::LogicEveryFrame() {
    KeepClawsApart();
    DriveFollowTargetAI::LogicEveryFrame();
    if (!TakesTurns()) return SetAttacking(false);
    Bite();
    const bool isInTheWay = !_isAttacking && DistToTarget < Inner && Dot(CarMovable().Forward(), TargetPosition() - CarMovable().Position()) > 0;
    if (isInTheWay || (_rests && _pause > 0)) CarMovable().SetCanGo(false);
}
/// Whether this car takes turns with the others. They only do so when they attack the player.
bool DriveTakeTurnsAI::TakesTurns() const { return IsValidTarget() && Target()->CurrentActorType() == ActorType::Player && IsValid(_car); }

Vec3 DriveTakeTurnsAI::TargetPositionToDrive() const {
    const bool waits = !_isFindedTargetCorner && !_isAttacking && TakesTurns();
    const Vec3 aim = waits ? TargetPosition() + _circle : DriveFollowTargetAI::TargetPositionToDrive();
    return aim + _separation * Distance(aim, CarMovable().Position());
}
void DriveTakeTurnsAI::Aim() {
    DriveFollowTargetAI::Aim();
    FindFellows();
    if (TakesTurns()) TakeTurn();
}

void DriveTakeTurnsAI::FindFellows() {
    const Vec3 position = CarMovable().Position();
    const bool isApart = Distance(position, TargetPosition()) > Room;
    size_t count = 0;
    _separation = {};
    const auto isFellow = [this](const IActor* actor) { return actor != _car.Get() && actor->Team() == _car->Team() && IsValid(actor); };
    for (IActor* fellow : Filter(FilterByDist(Fight::GetActors(), position, Room), isFellow)) {
        if (count == _near.size()) _near.emplace_back();
        if (_near[count] != fellow) _near[count] = fellow; // usually unchanged, and assigning a `Ref` costs more than comparing
        ++count;
        const Vec3 offset = position - fellow->Position();
        if (isApart) _separation += offset.Normalized() * (1 - offset.Length() / Room);
    }
    _near.resize(count);
}
/// Pushes this car away from its neighbors, since claws reach beyond the colliders.
void DriveTakeTurnsAI::KeepClawsApart() const {
    for (const auto& fellow : _near) {
        if (!fellow) continue;
        const float apart = fellow->CurrentActorType() == ActorType::Boss ? Boss : Claws;
        const Vec3 offset = (_car->Position() - fellow->Position()).Flat();
        if (const float distance = offset.Length(); distance > 0.01f && distance < apart)
            _car->Rigidbody()->AddForce(offset * (Push * (1 / distance - 1 / apart)), ForceMode::Acceleration);
    }
}

void DriveTakeTurnsAI::TakeTurn() {
    const Body* prey = Target()->Rigidbody();
    const Vec3 velocity = prey ? prey->Velocity().Flat() : Vec3();
    _predicted = TargetPosition() + velocity * 0.7f;
    _distance = Distance(CarMovable().Position(), _predicted);
    int nearer = 0, before = 0;
    _isAlone = true;
    for (const DriveTakeTurnsAI* other : pack) {
        if (other == this || other->Target() != Target() || !other->TakesTurns()) continue;
        _isAlone = false;
        const bool isNearer = other->_distance < _distance;
        nearer += isNearer;
        before += other->_isAttacking || (isNearer && other->_pause <= 0);
    }
    const int attackers = velocity.Length() > Standing ? Places : 1;
    if (!_isAttacking && _pause <= 0 && _distance < Sprint && before < attackers) SetAttacking(true);
    if (!_isAttacking) _circle = Circle(nearer);
}
void DriveTakeTurnsAI::SetAttacking(bool attacks) {
    if (std::exchange(_isAttacking, attacks) == attacks) return;
    _rests = !attacks && _isAlone && _bites > 0;
    _pause = _rests ? Rest : Pause;
    _bites = _steps = 0;
    CarMovable().ShowAttack(attacks);
}
/// Bites for a while, then jumps back, unless the player's jaws hold the car. Gives up after `Patience` steps.
void DriveTakeTurnsAI::Bite() {
    if (!_isAttacking) {
        --_pause;
        return;
    }
    if (DistToTarget < Throat) ++_bites;
    const bool isHeld = Dot(Target()->Forward(), (CarMovable().Position() - TargetPosition()).Normalized()) > 0.8f;
    const bool hasBitten = _bites >= Meal && !isHeld;
    if (hasBitten) CarMovable().JumpBack();
    if (hasBitten || ++_steps > Patience) SetAttacking(false);
}
/// Returns the next point on the circle around the target, relative to the target. Changes direction if the point ahead isn't
/// drivable.
Vec3 DriveTakeTurnsAI::Circle(int rank) const {
    const float radius = Inner + Wider * float(rank);
    const Vec3 direction = (CarMovable().Position() - _predicted).Flat().Normalized(), forward = CarMovable().Forward();
    const float side = direction.z * forward.x - direction.x * forward.z < 0 ? -1 : 1;
    Vec3 drivable;
    for (const float angle : {40 * side, -40 * side})
        if (const Vec3 point = _predicted + Quat::Euler(0, angle, 0) * direction * radius; Navigation::NearestPoint(point, 1, drivable))
            return point - TargetPosition();
    return _predicted + direction * radius - TargetPosition();
}
