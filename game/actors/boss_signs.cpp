#include "game/actors/boss_signs.h"

#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "engine/scene/time.h"
#include "game/contracts/fight.h"

COMPONENT(BossSigns)
COMPONENT(BossLeap)
COMPONENT(BossSteam)

void BossSigns::OnEnabled() {
    _boss = GetInParents<Car_Enemy>();
    _strikes = 0;
    _aim.reset();
    HideAll();
}
void BossSigns::HideAll() {
    for (SceneObject* sign : {&_warning->Object(), _weary.Get(), _fury.Get()}) sign->SetActive(false);
}
bool BossSigns::IsOver() const { return _boss->IsDeath() || !_boss->IsActive(); }
void BossSigns::OnFrame() {
    if (IsOver()) {
        StopRoutines();
        HideAll();
    } else if (_boss->CurrentHP() < _boss->MaxHP() / 2) _fury->SetActive(true);
}
void BossSigns::OnStep() {
    if (!_crouches || !_warning->Object().IsActive() || _filling->radius >= _edge->radius) return;
    Body& body = *_boss->Rigidbody();
    body.SetVelocity({0, std::min(0.0f, body.Velocity().y), 0});
}
void BossSigns::OnLateFrame() {
    if (_aim && _warning->Object().IsActive()) _warning->SetPose({*_aim, {}});
}

Routine BossSigns::Warn(float seconds) {
    if (seconds > _warnTime) co_await Seconds(seconds - _warnTime);
    if (IsOver()) co_return;
    _warning->Object().SetActive(true);
    for (float time = 0; time < _warnTime; time += Time::Delta()) {
        _filling->radius = _edge->radius * time / _warnTime;
        co_await NextFrame();
    }
    _filling->radius = _edge->radius;
}
void BossSigns::AimAt(Vec3 position) {
    if (!_warning->Object().IsActive() || _filling->radius < 0.9f * _edge->radius) _aim = position;
}
bool BossSigns::EndStrike() {
    _warning->Object().SetActive(false);
    if (IsOver()) return false; // the last strike can land after the boss's death or the end of the level
    if (++_strikes < (_fury->IsActive() ? _breathInFury : _breath)) return false;
    _strikes = 0;
    Start(Rest());
    return true;
}
/// Keeps the boss shocked during the whole rest. Retries every frame: `Shock` does nothing while another shock lasts.
Routine BossSigns::Rest() {
    _weary->SetActive(true);
    for (float left = _restTime; left > 0; left -= Time::Delta()) {
        _boss->Shock(left, 0);
        co_await NextFrame();
    }
    _weary->SetActive(false);
}

void BossTrick::OnEnabled() {
    BossSigns::OnEnabled();
    Start(RunStrikes());
}
Routine BossTrick::RunStrikes() {
    const auto isFree = [this] { return !Boss().IsShocked(); };
    const auto isReady = [&] {
        const IActor* prey = Boss().TargetToMove.Get();
        return Fight::IsGamePlay() && isFree() && prey && Boss().OnGround() && Distance(prey->Position(), Boss().Position()) < _reach;
    };
    co_await Until(Fight::IsGamePlay);
    for (bool rests = true;; rests = EndStrike()) {
        if (rests) co_await Seconds(_pause);
        co_await Until(isReady);
        Prepare();
        co_await Start(Warn());
        if (!isFree()) co_await Until(isFree); // a shock delays the strike, but doesn't cancel it
        co_await Start(Do());
    }
}

void BossLeap::Prepare() {
    Vec3 aim = Boss().TargetToMove->Position();
    if (Vec3 road; Navigation::NearestPoint(aim, 6, road)) aim = road; // aims at the nearest drivable ground, not at water
    AimAt(aim);
}
/// Leaps above the target, then drops onto it.
Routine BossLeap::Do() {
    Body& body = *Boss().Rigidbody();
    const Quat level = Quat::Look(Boss().Forward().Flat());
    for (float time = 0; time < _leapTime; time += Time::Delta()) {
        const Vec3 velocity = (AimOrSelf() - Boss().Position()).Flat() / std::max(0.6f * _leapTime - time, 0.1f);
        const float progress = 2 * time / _leapTime - 1; // progress of the leap, from -1 to 1; 0 at the top
        body.SetVelocity(velocity - Vec3::Up() * (8 * _height / _leapTime * progress * progress * progress));
        body.SetAngularVelocity({}); // so that the boss lands on its wheels even if it is rammed in the air
        Boss().SetRotation(Slerp(Boss().Rotation(), level, Clamp01(9 * Time::Delta())));
        co_await NextFrame();
    }
    body.SetVelocity({});
    Boss().Boom();
}

Routine BossSteam::Do() {
    Boss().SetCurrentMaxSpeed(Boss().MaxSpeed * _faster);
    co_await Seconds(_lasts);
    Boss().SetCurrentMaxSpeed(Boss().MaxSpeed);
}
