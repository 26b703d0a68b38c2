#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/bar_system.h"
#include "game/actors/car_enemy.h"
#include "game/actors/car_player.h"
#include "game/actors/car_wheels.h"
#include "game/actors/turbo_bite.h"
#include "game/contracts/fight.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/shell/game.h"

namespace {
/// Whether something that touched the car at this time may still do so.
bool IsRecent(double time) { return Time::Now() - time < 0.1; }
}

void Car_Player::OnStep() {
    if (!IsActive() || !Fight::IsGamePlay() || !isCanTakeDmg || shocked) {
        if (WheelsArt) WheelsArt->SetRotate(0, false); // otherwise the treads would keep running
        if (shocked && _turboInWork) StopTurbo();
        return;
    }
    Car::OnStep();
    if (IsDeath() || !Body_RB) return;
    if (PoliceBack_ON) TurnOnTheSpot();
    if (++_currentFrameToFreezingEnemies > 5) {
        _currentFrameToFreezingEnemies = 0;
        if (!isOnDisplay) SlowEnemies();
    }
    if (goBack && OnGround() && Body_RB->Velocity().SqrLength() < GoBack_MaxSpeed)
        Body_RB->AddForce(-Forward() * GoBack_SpeedAcseleration, ForceMode::Acceleration);
    DriveTurbo();
    StabilizePitch();
    if (IsAtWall() && IsRecent(_touchedLeft) && IsRecent(_touchedRight)) { // wedged between a wall and a rock: keeps the car from rolling over
        const Vec3 spin = Body_RB->AngularVelocity(), forward = Forward();
        Body_RB->SetAngularVelocity(spin - forward * Dot(spin, forward));
    }
}

bool Car_Player::IsAtWall() const { return IsRecent(_touchedWall); }

/// Makes the car glance off stones, trees and other round obstacles. Otherwise its flat nose would stay pressed against them.
void Car_Player::OnContactStay(const Contact& contact) {
    constexpr float Push = 80; // acceleration to the side, in units per second squared
    Car::OnContactStay(contact);
    const Vec3 right = GetTransform().Right();
    const float aside = Dot(contact.normal, right);
    if (std::abs(aside) > 0.5f) (aside > 0 ? _touchedLeft : _touchedRight) = Time::Now();
    const Collider& obstacle = contact.otherCollider;
    const bool isAhead = Dot(contact.normal, Forward()) < -0.5f;
    if (isAhead) _touchedWall = obstacle.AttachedBody() ? -1 : Time::Now();
    if (!Body_RB || goBack || !isAhead || obstacle.AttachedBody() || !dynamic_cast<const CapsuleCollider*>(&obstacle)) return;
    const bool isLeft = turnLeft == turnRight ? Dot(Position() - obstacle.GetTransform().Position(), right) < 0 : turnLeft;
    if (IsRecent(isLeft ? _touchedLeft : _touchedRight)) return; // the push would tip the car over
    Body_RB->AddForce(right * (isLeft ? -Push : Push), ForceMode::Acceleration);
}

void Car_Player::MoveBack() {
    if (goBack || !Body_RB || Body_RB->Velocity().SqrLength() >= PoliceBack_Speed) return;
    _policeBack = false;
    goBack = true;
    currentMaxSpeed = GoBack_MaxSpeed;
    turnLeft = turnRight = false;
}

/// While both turn buttons are held, slows the car to a crawl, until it can drive backward (`MoveBack`). Meanwhile it turns tightly
/// toward the side that was pressed first. The Down key presses both buttons at once, so the car doesn't turn.
void Car_Player::TurnOnTheSpot() {
    if (goBack) return;
    if (!IsPressedTurnLeft || !IsPressedTurnRight) {
        _policeBack = false;
        currentMaxSpeed = MaxSpeed;
    } else if (!std::exchange(_policeBack, true)) { // the second button was just pressed: keeps turning toward the first
        turn_SmoothCounter = 1;
        currentMaxSpeed = PoliceBack_Speed;
    }
}

/// Slows down enemies in front of the car. Otherwise the player could never catch one.
void Car_Player::SlowEnemies() {
    for (IActor* actor : Fight::GetActors()) {
        const Vec3 toActor = actor->Position() - Position();
        if (toActor.Length() >= minDistToDecelerationEnemies) continue;
        const float angle = std::acos(std::clamp(Dot(Forward(), toActor.Normalized()), -1.0f, 1.0f)) * RadToDeg;
        if (angle >= angleToDecelerationEnemies) continue;
        if (auto* enemy = dynamic_cast<Car_Enemy*>(actor); enemy && EntitiesEnurableHandler::IsValid(enemy))
            enemy->DoDeceleration(timeDeceleratingEnemies, substractSpeedDeceleratingEnemies);
    }
}

void Car_Player::StabilizePitch() {
    if (!StabilizeON_FB || OnGround()) return;
    Vec3 angles = GetTransform().EulerAngles();
    const float pitch = angles.x < 0 ? angles.x + 360 : angles.x;
    if (pitch > 5 && pitch < 50) angles.x = pitch - pitch / 10;
    else if (pitch >= 310 && pitch < 355) angles.x = pitch + (360 - pitch) / 10;
    else return;
    GetTransform().SetEulerAngles(angles);
}

bool Car_Player::TryUseTurbo() {
    if (!OnGround() || _turboWork_Section || Turbo_CurrentPercent <= 0 || IsDeath()) return false;
    _turboWork_Section = true;
    _section.Stop();
    _section = Start(EndTurboSection());
    return true;
}
void Car_Player::PressTurbo() {
    if (hasTurboSwitch) _isTurboOn = !_isTurboOn;
    else TryUseTurbo();
}
Routine Car_Player::EndTurboSection() {
    co_await Seconds(TurboSection_Time);
    _turboWork_Section = false;
}

void Car_Player::DriveTurbo() {
    if (_isTurboOn) TryUseTurbo();
    if (!_turboWork_Section || !OnGround()) {
        if (_turboInWork) StopTurbo();
        return;
    }
    OnTurboStart();
    if (Turbo_CurrentPercent > 0 && !_isTutorial && (Turbo_CurrentPercent -= Turbo_ExpensePercentPerFrame) <= 0)
        Sound::PlayOnce("event:/Actors/Player/Mechanics/turbo_empty", Position());
    if (OnTurboCheng) OnTurboCheng(Turbo_CurrentPercent);
    if (turboBar) turboBar->SetValue(Turbo_CurrentPercent / 100);
    if (Body_RB->Velocity().SqrLength() < Turbo_MaxSpeed)
        Body_RB->AddForce(Forward() * (Turbo_SpeedAcseleration / (OnGroundOnCar() ? 5 : 1)), ForceMode::Acceleration);
    if (_turboInWork) return;
    _turboInWork = Protect();
    Sound::PlayOnce("event:/Actors/Player/Mechanics/turbo_start", Position());
    Body_RB->SetFreezeRotation(true, true, true);
    for (const auto& effect : turboEffects)
        if (effect) effect->SetActive(true);
    if (TurboBite) TurboBite->Show();
}

void Car_Player::StopTurbo() {
    _section.Stop();
    _turboWork_Section = false;
    _turboInWork = nullptr;
    if (Body_RB) Body_RB->SetFreezeRotation(false, false, false);
    for (const auto& effect : turboEffects)
        if (effect) effect->SetActive(false);
    OnTurboStop();
    if (!TurboBite) return;
    TurboBite->SetStartLightIntensity();
    TurboBite->Hide();
}
void Car_Player::TurboAdd(float count, bool needShow) {
    const float before = std::exchange(Turbo_CurrentPercent, std::min(100.0f, Turbo_CurrentPercent + count));
    ReInitGUI();
    if (needShow && Turbo_CurrentPercent > before) onCollect(Contracts::CollectibleObject::Types::Turbo, int(count));
}
