#include "game/actors/car_sounds.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/scene/time.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/data/config/game_constants.h"

COMPONENT(CarSound)
COMPONENT(CarEnemySound)
COMPONENT(CarCivilSound)

void CarSound::PlayOneShotByEvent(PlayerEvents event, Vec3 position) const {
    for (const auto& each : sounds)
        if (each.event == event) Sound::PlayOnce(each.sound, position);
}

void CarSound::OnFirstFrame() { _car = Get<Car>(); }
void CarSound::OnFrame() {
    if (!_car || Time::Delta() <= 0) return;
    Drive();
    MoveJaws();
}
void CarSound::Drive() {
    if (!Engine) return;
    Engine->SetPlaying(_car->IsActive() && !_car->IsDeath());
    const float top = std::sqrt(std::max(1.0f, _car->MaxSpeed)), speed = _car->Rigidbody() ? _car->Rigidbody()->Velocity().Length() / top : 0;
    const bool pushes = Fight::IsGamePlay() && _car->CanGo() && _car->OnGround();
    const float lag = std::min(1.0f, Time::Delta() / 0.15f);
    _speed += (std::min(speed, 1.7f) + (_car->OnGround() ? 0 : 0.25f) - _speed) * lag;
    _load += ((pushes ? Lerp(1, 0.4f, Clamp01(speed * 4 - 3)) : 0) - _load) * lag; // full load up to three quarters of the top speed
    Engine->SetParameter("speed", _speed);
    Engine->SetParameter("load", _load);
}
void CarSound::Eat(float fraction) {
    _eaten = fraction;
    if (fraction >= 1) _untilGulp = 0.3f;
}
/// Plays a bite, then a chewing sound each time the jaws close, four times per second. If the victim hardly loses health, chews only
/// once per second: eating a boss takes half a minute.
void CarSound::MoveJaws() {
    if (_untilGulp > 0 && (_untilGulp -= Time::Delta()) <= 0) { // swallows only after the victim has exploded
        Sound::PlayOnce("event:/Actors/Player/Mechanics/gulp", _car->Position());
        _untilChewing = 1; // no chewing sound while the empty jaws keep moving
    }
    if (_car->IsDeath() || !_car->EatAnimator || !_car->EatAnimator->GetBool(GameConstants::AnimatorParam_IsAttack)) {
        _sinceEating += Time::Delta();
        return;
    }
    if (std::exchange(_sinceEating, 0) > 0.1f) {
        Sound::PlayOnce("event:/Actors/Player/Mechanics/bite", _car->Position());
        _untilChewing = 0.4f;
    } else if ((_untilChewing -= Time::Delta()) <= 0) {
        Sound::PlayOnce("event:/Actors/Player/Mechanics/chew", _car->Position(), "eaten", _eaten);
        constexpr float Mouthful = 0.04f;
        _untilChewing += std::abs(_eaten - std::exchange(_eatenBefore, _eaten)) < Mouthful ? 1 : 0.25f;
    }
}

void RareSound::Play(Vec3 position) {
    if (!sound.empty()) Sound::PlayOnce(sound, position);
    _wait = Random::Range(minTime, maxTime);
}
void CarEnemySound::PlayOneShotByEvent(EnemyEvents event) {
    const Vec3 position = GetTransform().Position();
    if (event == EnemyEvents::Idle) idle.Play(position);
    else if (event == EnemyEvents::Attack) attack.Play(position);
    else if (const auto& path = event == EnemyEvents::Dead ? refSound_Dead : refSound_TurboBite; !path.empty()) Sound::PlayOnce(path, position);
}
void CarEnemySound::OnFrame() {
    if (!Fight::IsGamePlay()) return;
    idle.Pass(Time::Delta());
    attack.Pass(Time::Delta());
}
void CarCivilSound::PlayOneShotByEvent(CivilEvents event) {
    if (event == CivilEvents::Idle) idle.Play(GetTransform().Position());
    else if (!refSound_Dead.empty()) Sound::PlayOnce(refSound_Dead, GetTransform().Position());
}
void CarCivilSound::OnFrame() {
    if (Fight::IsGamePlay()) idle.Pass(Time::Delta());
}
