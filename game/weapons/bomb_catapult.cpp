#include "game/weapons/bomb_catapult.h"

#include "engine/core/log.h"
#include "engine/physics/physics.h"
#include "engine/sound/sound.h"
#include "game/foundation/vector_helper.h"
#include "game/weapons/bomb.h"

COMPONENT(BombCatapult)

void BombCatapult::Init(Teams team, IActor* attacker, const Weapon& weapon) {
    _team = team;
    _attacker = attacker;
    _weapon = weapon;
}
void BombCatapult::OnCreated() { SetModel(_model); }
void BombCatapult::SetModel(const Model& model) {
    _model = model;
    if (_animator && _model.timeReload > 0) _animator->SetFloat(NameId("speedReload"), _clipReload / _model.timeReload);
}

void BombCatapult::ReloadNow() {
    _reloadCor.Stop();
    _isReloaded = true;
    _bomb = PoolV2::Spawn<Bomb>(_model.bombType, _bombPlaceHolder->GetPose());
    if (Body* body = _bomb ? _bomb->Get<Body>() : nullptr) body->SetKinematic(true);
}
void BombCatapult::Unload() {
    _reloadCor.Stop();
    _isReloaded = false;
    if (const Ref<Bomb> loaded = std::exchange(_bomb, nullptr)) loaded->Deactivate();
}
void BombCatapult::OnStep() {
    if (_bomb) _bomb->GetTransform().SetPosition(_bombPlaceHolder->Position());
}

Vec3 BombCatapult::FindAim(const IActor& target, float prediction) const {
    const Body* body = target.Rigidbody();
    const Vec3 from = target.Position(), velocity = body ? body->Velocity().Flat() : Vec3();
    Vec3 aim = from;
    for (int i = 0; i < 3; ++i) { // repeated, since aiming farther ahead makes the flight longer
        const float flight = std::sqrt(2 * Distance(aim, Position()) * std::tan(_model.angleThrow * DegToRad) / -Physics::Gravity().y);
        aim = MoveTowards(from, from + velocity * (_clipAttack + flight), prediction);
    }
    return aim;
}

void BombCatapult::Use(IReadOnlyPosition& target) {
    if (!_isReloaded) {
        Log::Error("Can not use while isReloaded == false");
        return;
    }
    _isReloaded = false;
    if (_animator) _animator->SetTrigger("is_ATTACK");
    Start(ThrowLater(&target));
}
Routine BombCatapult::ThrowLater(Ref<IReadOnlyPosition> target) {
    co_await Seconds(_clipAttack);
    if (target) Throw(*target);
    else _isReloaded = true; // the target was destroyed, and the bomb is still loaded
}

/// Arms the bomb and lets it fall.
Body* BombCatapult::Release(Bomb& bomb) {
    bomb.setDmgBoss = _model.setDmgBoss;
    bomb.SetDmgPlayer(_model.setDmgPlayer);
    bomb.Init(_team, _attacker.Get(), _weapon);
    bomb.Init(_model.upgrade);
    bomb.StartDelayToBoom();
    bomb.EnableCheckCollision();
    Body* body = bomb.Get<Body>();
    if (body) {
        body->SetKinematic(false);
        body->SetFreezeRotation(false, false, false);
    }
    bomb.GetTransform().SetPosition(_bombPlaceHolder->Position());
    return body;
}

void BombCatapult::Throw(const IReadOnlyPosition& target) {
    const Ref<Bomb> loaded = std::exchange(_bomb, nullptr);
    if (!loaded || !loaded->Object().IsActive()) return; // the bomb was dropped by `OnDisabled`, or is back in its pool
    Bomb& bomb = *loaded;
    Sound::PlayOnce(_soundThrow, bomb.GetTransform().Position());
    if (Body* body = Release(bomb)) {
        body->SetVelocity(VectorHelper::CalcBallisticVelocity(bomb.GetTransform().Position(), target.Position(), _model.angleThrow));
        body->AddTorque(VectorHelper::Random() * _model.forceTorquePower, ForceMode::Impulse);
    }
    onThrowing(bomb, target);
}

void BombCatapult::StartReload() {
    if (_isReloaded) {
        Log::Error("Can not start reload while isReloaded == true");
        return;
    }
    _reloadCor.Stop();
    _reloadCor = Start(Reload());
}
Routine BombCatapult::Reload() {
    if (_animator) _animator->SetTrigger("is_RELOAD");
    Sound::PlayOnce("event:/Weapons/Catapult/reload", Position());
    co_await Seconds(_model.timeReload);
    ReloadNow();
}

void BombCatapult::OnDisabled() {
    if (_bomb && _bomb->Object().IsActive()) Release(*_bomb);
    else if (_bomb) _bomb->SetUnUse(); // an inactive bomb can't be dropped, so it goes back to its pool
    _bomb = nullptr;
    _isReloaded = false;
}
