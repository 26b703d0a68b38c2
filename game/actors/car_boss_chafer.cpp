#include "game/actors/car_boss_chafer.h"

#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/render/particles.h"
#include "engine/scene/time.h"
#include "game/actors/boss_signs.h"
#include "game/actors/car_sounds.h"
#include "game/contracts/layers.h"

COMPONENT(CarBoss_TurboBite)
COMPONENT(CarBossChafer)

void CarBoss_TurboBite::Disable() {
    Hide();
    if (biteEffect) biteEffect->Stop();
    _shade.Release();
}
void CarBoss_TurboBite::SetJaws(float scale) {
    for (const auto& jaw : {jawLeft_Transform, jawRight_Transform}) {
        if (!jaw) continue;
        jaw->Object().SetActive(scale > 0.02f);
        jaw->SetLocalScale(Vec3::One() * std::max(scale, 0.05f));
    }
}

void CarBoss_TurboBite::Show() {
    if (!_isBusy && Object().IsActive()) Start(Open());
}
Routine CarBoss_TurboBite::Open() {
    _isBusy = _isBites = true;
    if (biteAnimator) {
        biteAnimator->SetBool("is_ON", true);
        biteAnimator->SetBool("is_BITE", false);
    }
    float alpha = 0, scale = 1, light = Fight::GetLightStart();
    while (_isBites) {
        alpha = std::min(1.0f, alpha + Time::Delta() * alphaSpeed);
        scale += Time::Delta() * scaleSpeed;
        light = std::max(minLightIntensity, light - Time::Delta() * light_Speed);
        _shade.Set({.maxSunStrength = light});
        SetJaws(alpha * scale);
        co_await NextFrame();
    }
    Start(ReturnLight(light));
    for (alpha = 1; alpha > 0.1f; alpha -= 2 * Time::Delta() * alphaSpeed) {
        SetJaws(alpha * scale);
        co_await NextFrame();
    }
    SetJaws(0);
    if (biteAnimator) biteAnimator->SetBool("is_ON", false);
    if (reloadTime > 0) co_await Seconds(reloadTime);
    _isBusy = false;
}
Routine CarBoss_TurboBite::ReturnLight(float from) {
    for (float t = 0; t < 1; t += Time::Delta() * light_Speed * 3) {
        _shade.Set({.maxSunStrength = std::max(minLightIntensity, Lerp(from, Fight::GetLightStart(), t))});
        co_await NextFrame();
    }
    _shade.Release();
}

void CarBoss_TurboBite::Bite(IActor& actor, CarBossChafer& boss, float damage) {
    if (!_isBites) return;
    Hide();
    if (biteAnimator) biteAnimator->SetBool("is_BITE", true);
    if (biteEffect) biteEffect->Play();
    if (!actor.IsDeath()) actor.TakeDamage(&boss, Contracts::Car::DamageType::Eat, damage);
}

void CarBossChafer::OnEnabled() {
    AbstractCarBoss::OnEnabled();
    SetCanTurn(true);
    _charge = Start(Charge());
}
void CarBossChafer::GiveUp() {
    AbstractCarBoss::GiveUp();
    _charge.Stop();
    if (turboBiteSystem) turboBiteSystem->Disable();
}

void CarBossChafer::EatAction(IActor& actor) {
    if (actor.CurrentActorType() == ActorType::Player && turboBiteSystem->IsBiting()) {
        turboBiteSystem->Bite(actor, *this, dmgTurboBite);
        _isStopedTurboBite = true;
        Body_RB->SetVelocity(Body_RB->Velocity() * 0.25f);
    } else if (!actor.IsDeath()) {
        actor.TakeDamage(this, DamageType::Eat, EatDmgPerFrame);
    }
}

/// True if the target is within charging range, in front of the boss, and not behind an obstacle.
bool CarBossChafer::SeesTarget() const {
    if (!CanAct() || !TargetToMove || DistToTarget() <= minDistToTurboBite || DistToTarget() >= maxDistToTurboBite) return false;
    const Vec3 toTarget = TargetToMove->Position() - Position();
    if (Angle(toTarget, Forward()) >= minAngleToTurboBite) return false;
    const Vec3 eye = Position() + Vec3{0, 0.3f, 0}; // a car's position is at ground level
    RayHit hits[4];
    const int count = Physics::RaycastAll(eye, toTarget, maxDistToTurboBite, hits, Physics::Mask(Layers::Player, Layers::Object));
    return count > 0 && hits[0].collider->Object().Tag() == "Player";
}

Routine CarBossChafer::Charge() {
    for (;;) {
        co_await Seconds(timeReloadTurboBite);
        co_await NextFrame();
        while (!SeesTarget()) co_await NextFrame();
        SetTurnLeft(false);
        SetTurnRight(false);
        SetCanTurn(false);
        co_await Start(Signs->Warn());
        _isStopedTurboBite = false;
        turboBiteSystem->Show();
        if (carEnemySoundSystem) carEnemySoundSystem->PlayOneShotByEvent(CarEnemySound::EnemyEvents::TurboBite);
        for (float time = 0; !_isStopedTurboBite && time < timeDurationTurboBite && OnGround(); time += Time::Delta()) {
            Push();
            co_await NextFrame();
        }
        turboBiteSystem->Hide();
        SetCanTurn(true);
        Signs->EndStrike();
    }
}
void CarBossChafer::Push() {
    if (CanAct() && Time::Delta() > 0 && Body_RB->Velocity().SqrLength() < turboMaxSpeed)
        Body_RB->AddForce(Forward() * (turboMaxSpeedAcceleration / (OnGroundOnCar() ? 5 : 1)), ForceMode::Acceleration);
}
