#include "game/actors/turbo_bite.h"

#include "engine/render/model.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/car.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/entities_enurable_handler.h"

COMPONENT(Car_Player_TurboBite)

void Car_Player_TurboBite::Init(Car& car) { _car = &car; }
void Car_Player_TurboBite::OnDisabled() {
    _isBites = _isBusy = false;
    _shade.Release();
}

void Car_Player_TurboBite::Show() {
    if (_isBusy || !Object().IsActive()) return;
    Sound::PlayOnce("event:/Actors/Player/Mechanics/jaws_open", GetTransform().Position());
    _routine = Start(Bite());
}
void Car_Player_TurboBite::Hide() {
    if (std::exchange(_isBites, false)) Sound::PlayOnce("event:/Actors/Player/Mechanics/jaws_shut", GetTransform().Position());
}

void Car_Player_TurboBite::Fade(float alpha) {
    for (const auto& jaw : {JawTop_Transform, JawBot_Transform}) {
        if (!jaw) continue;
        jaw->Object().SetActive(alpha > 0.02f);
        jaw->SetLocalScale(Vec3::One() * std::max(0.05f, alpha));
    }
}

Routine Car_Player_TurboBite::Bite() {
    _isBusy = _isBites = true;
    Fight::SetDecelerating(true, 50);
    _multiplier = StartMultiplier;
    float alpha = 0, scale = 1, light = Fight::GetLightStart();
    while (_isBites) {
        alpha = std::min(1.0f, alpha + Time::Delta() * AlphaSpeed);
        scale += Time::Delta() * ScaleSpeed;
        light = std::max(minLightIntensity, light - Time::Delta() * Light_Speed);
        if (_dimsLight) _shade.Set({.maxSunStrength = light});
        _multiplier += AddMultiplier_PerFrame;
        Fade(alpha * scale);
        co_await NextFrame();
    }
    if (_dimsLight) Start(ReturnLight(light));
    scale *= alpha; // the jaws may shut before they have opened fully
    for (alpha = 1; alpha > 0.1f; alpha -= Time::Delta() * AlphaSpeed * 2) {
        Fade(alpha * scale);
        co_await NextFrame();
    }
    Fade(0);
    Fight::SetDecelerating(false, 50);
    if (ReloadTime > 0) co_await Seconds(ReloadTime);
    _isBusy = false;
}

Routine Car_Player_TurboBite::ReturnLight(float from) {
    for (float u = 0; u < 1; u += Time::Delta() * Light_Speed * 3) {
        _shade.Set({.maxSunStrength = Lerp(from, Fight::GetLightStart(), u)});
        co_await NextFrame();
    }
    SetStartLightIntensity();
}

void Car_Player_TurboBite::BiteEnemy() {
    if (!_isBites) return;
    _isBites = false;
    if (BiteEffect) BiteEffect->Play();
    Boom();
}

void Car_Player_TurboBite::Boom() {
    if (!_car) return;
    const Vec3 center = ExplosionPoint ? ExplosionPoint->Position() : _car->Position();
    Sound::PlayOnce("event:/Actors/Player/Mechanics/turbo_bite", center);
    const float base = _car->EatDmgPerFrame * _multiplier;
    std::vector<Ref<IActor>> targets; // copied, since deaths change the level's list
    for (IActor* actor : Fight::GetActors())
        if (EntitiesEnurableHandler::IsValid(actor) && TeamsUtility::IsOpponent(_car->Team(), actor->Team()) &&
            Distance(actor->Position(), center) < TurboPush_Radius)
            targets.push_back(actor);
    for (const auto& target : targets) {
        if (!target) continue;
        const float distance = std::max(0.01f, Distance(target->Position(), center));
        float damage = base - base * distance / TurboPush_Radius;
        if (target->CurrentActorType() == ActorType::Player) damage *= GameConstants::Instance().playerVsPlayerTurboBiteMultiplier;
        target->TakeDamage(_car.Get(), Contracts::Car::DamageType::EatTuboBite, damage, {_car});
        if (!target) continue;
        if (Body* body = target->Rigidbody()) body->AddExplosionForce(body->Mass() * TurboPush_EnemyMultiplier, center, TurboPush_Radius);
    }
}
