#include "game/actors/boss_tricks.h"

#include "engine/navigation/navigation.h"
#include "engine/scene/time.h"
#include "game/actors/car_presentation.h"
#include "game/weapons/gun_controller.h"

COMPONENT(BossLeap)
COMPONENT(BossSalvo)
COMPONENT(BossSteam)
COMPONENT(BossCharge)
COMPONENT(BossBrood)

void BossTrick::OnEnabled() {
    _boss = GetInParents<Car_Enemy>();
    if (std::exchange(_isFurious, false)) OnFury();
    End();
    _live = Start(Live());
}
void BossTrick::End() {
    _live.Stop();
    _act.Stop();
    for (SceneObject* sign : {_warning ? &_warning->Object() : nullptr, _weary.Get(), _fury.Get()})
        if (sign) sign->SetActive(false);
}

void BossTrick::OnFrame() {
    if (_boss->IsDeath() || !_boss->IsActive()) {
        if (_live.IsRunning()) End();
    } else if (!_isFurious && _boss->CurrentHP() < _boss->MaxHP() / 2) BeFurious();
}
void BossTrick::BeFurious() {
    _isFurious = true;
    _fury->SetActive(true);
    OnFury();
}

bool BossTrick::IsReady() const {
    return _boss->TargetToMove && _boss->OnGround() && Distance(_boss->TargetToMove->Position(), _boss->Position()) < _reach;
}

Routine BossTrick::Live() {
    co_await Until(Fight::IsGamePlay);
    const auto isReady = [this] { return Fight::IsGamePlay() && !_boss->IsShocked() && IsReady(); };
    for (;;) {
        co_await Seconds(_pause);
        for (int done = 0; done < (_isFurious ? _timesInFury : 1); ++done) {
            co_await Until(isReady);
            _act = Start(Warn());
            co_await _act;
            _act = Start(Do());
            co_await _act;
        }
        OnRest(true);
        _weary->SetActive(true);
        _boss->Shock(_restTime, 0);
        co_await Seconds(_restTime);
        _weary->SetActive(false);
        OnRest(false);
    }
}

Routine BossTrick::Warn() {
    _warning->Object().SetActive(true);
    for (float time = 0; time < _warnTime; time += Time::Delta()) {
        _filling->radius = _edge->radius * time / _warnTime;
        if (Body& body = *_boss->Rigidbody(); !body.IsKinematic()) // a train stops for nobody
            body.SetVelocity({0, std::min(0.0f, body.Velocity().y), 0});
        co_await NextFrame();
    }
    _warning->Object().SetActive(false);
}

// Kinds

Routine BossLeap::Warn() {
    _aim = Boss().TargetToMove->Position();
    if (Vec3 road; Navigation::NearestPoint(_aim, 6, road)) _aim = road; // never into water
    return BossTrick::Warn();
}
void BossLeap::OnLateFrame() {
    if (_warning->Object().IsActive()) _warning->SetPose({_aim, {}});
}
/// First above it, then down on it.
Routine BossLeap::Do() {
    Body& body = *Boss().Rigidbody();
    for (float time = 0; time < _leapTime; time += Time::Delta()) {
        const Vec3 way = (_aim - Boss().Position()).Flat() / std::max(0.6f * _leapTime - time, 0.1f);
        const float turn = 2 * time / _leapTime - 1; // -1 to 1, 0 at the top
        body.SetVelocity(way - Vec3::Up() * (8 * _height / _leapTime * turn * turn * turn));
        co_await NextFrame();
    }
    body.SetVelocity({});
    Boss().Boom();
}

Routine BossSalvo::Do() {
    for (int left = IsFurious() ? _shotsInFury : _shots; left > 0; --left) {
        _gun->Shoot();
        co_await Seconds(_between);
    }
}
void BossSalvo::OnRest(bool rests) { _gun->Activate(!rests); }

Routine BossSteam::Do() {
    Boss().SetCurrentMaxSpeed(Boss().MaxSpeed * _faster);
    co_await Seconds(_lasts);
    Boss().SetCurrentMaxSpeed(Boss().MaxSpeed);
}

Routine BossCharge::Do() {
    co_await Until([this] { return Boss().CanTurn(); });
}
void BossCharge::OnFury() {
    if (auto* chafer = dynamic_cast<CarBossChafer*>(&Boss())) std::swap(chafer->timeReloadTurboBite, _reloadInFury);
}

Routine BossBrood::Do() {
    auto* spider = dynamic_cast<CarBossSpider*>(&Boss());
    for (int left = _count; spider && left > 0; --left) {
        spider->SpawnEnemy();
        co_await Seconds(0.2f);
    }
}
