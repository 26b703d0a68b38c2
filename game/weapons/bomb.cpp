#include "game/weapons/bomb.h"

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"
#include "game/weapons/hits.h"

COMPONENT(Bomb)
COMPONENT(Explotion)
COMPONENT(Projectile)

void Bomb::Init(Teams team, IActor* attacker, const Weapon& weapon) {
    _team = team;
    _attacker = attacker;
    _weapon = weapon;
}
void Bomb::Init(const Bombs_Config::Upgrade& upgrade) {
    Dmg = upgrade.damage;
    RadiusCheck = upgrade.radiusCheck;
    LifeTime = upgrade.lifeTime;
    Explosion_Radius = upgrade.explosionRadius;
    Explosion_Force = upgrade.explosionForce;
}
void Bomb::SetDmgPlayer(bool value) { _layerMask = value ? Blast::Everything : Blast::Everything & ~Physics::Mask(Layers::Player); }

void Bomb::OnCreated() {
    _templateValues.damage = Dmg;
    _templateValues.radiusCheck = RadiusCheck;
    _templateValues.lifeTime = LifeTime;
    _templateValues.explosionRadius = Explosion_Radius;
    _templateValues.explosionForce = Explosion_Force;
}
void Bomb::OnEnabled() {
    Bomb::Init(_templateValues);
    GetTransform().SetLocalScale(Vec3::One());
    SetSolid(true);
    _active = false;
}
void SetCollidersEnabled(SceneObject& object, bool enabled) {
    for (size_t i = 0; i < object.Components().size(); ++i)
        if (auto* collider = dynamic_cast<Collider*>(object.Components()[i].get())) collider->SetEnabled(enabled);
}
void Bomb::SetSolid(bool solid) {
    if (Art) Art->SetActive(solid);
    if (Rigidbody_RB) Rigidbody_RB->SetKinematic(!solid);
    SetCollidersEnabled(Object(), solid);
}
void Bomb::Vanish() {
    SetSolid(false);
    HideBombPlace();
}
void Bomb::HideBombPlace() {
    if (_bombPlace) _bombPlace->Object().SetActive(false);
    _bombPlace = nullptr;
}
void Bomb::OnDisabled() {
    HideBombPlace();
    if (Rigidbody_RB) {
        Rigidbody_RB->SetKinematic(true); // resets its velocity
        Rigidbody_RB->SetKinematic(false);
    }
    _fuse.Stop();
}

void Bomb::StartDelayToBoom() {
    const bool isTest = Game::CurrentState() == Game::GameState::TestRoom; // in the test room no one drives into a mine, so it needs a fuse
    if (LifeTime > 0 || isTest) _fuse = Start(Fuse(LifeTime > 0 ? LifeTime : 2));
}
/// Counts down to `Boom`. The sound gets the seconds left as its parameter `fuse`, and speeds up. After the end of play, only the
/// fuses of players' bombs keep burning.
Routine Bomb::Fuse(float seconds) {
    FuseSound->Play();
    for (float left = seconds; left > 0; left -= Time::Delta()) {
        if (Fight::IsOver() && (!_attacker || _attacker->CurrentActorType() != ActorType::Player)) co_return FuseSound->Stop();
        FuseSound->SetParameter("fuse", left);
        co_await NextFrame();
    }
    Boom(true);
}

void Bomb::SetBombPlace_Effect(bool isOpponents) {
    _bombPlace = PoolV2::Spawn<GFX>(isOpponents ? Pool::GFXs::gfx_bombPlace_alien : BombPlace_Effect, {BombPlace().Position()});
}
/// Moves the ground mark along with the bomb, which may roll or walk.
void Bomb::OnLateFrame() {
    if (_bombPlace) _bombPlace->GetTransform().SetPosition(BombPlace().Position());
}

void Bomb::OnTriggerEnter(Collider& other) {
    if (_active && Fight::IsGamePlay() && FindVictim(other, _team)) Boom(true);
}

void Bomb::OnContactEnter(const Contact& contact) {
    if (Dot(contact.relativeVelocity, contact.normal) > 1.5f) Sound::PlayOnce("event:/Weapons/Bombs/bounce", GetTransform().Position());
}

void Bomb::Boom(bool deactivate) {
    _active = false;
    _fuse.Stop();
    FuseSound->Stop(); // silences bombs that stay active after going off
    if (Explosion_On) Explode();
    onBoom();
    if (deactivate) Deactivate();
}

void Bomb::Explode() {
    const Vec3 center = GetTransform().Position() + Vec3{0, Explosion_CenterYOffset, 0};
    BoomsHandler::OnBoom(center, Explosion_Force / 1500);
    PoolV2::Show(Explosion_effect, {GetTransform().Position(), Quat()});
    Blast{center, RadiusCheck, Explosion_Force, Explosion_Radius, _team, _layerMask}.GoOff([this](IActor& victim) { Hurt(victim); });
}

void Bomb::Hurt(IActor& victim) {
    if (victim.CurrentActorType() == ActorType::Boss && !setDmgBoss) return;
    const float reach = std::max(0.01f, RadiusCheck);
    const float distance = std::clamp(Distance(GetTransform().Position(), victim.Position()) - _radiusBombBody - victim.RadiusBody(), 0.01f, reach);
    victim.TakeDamage(_attacker.Get(), Contracts::Car::DamageType::Bomb, Dmg * (1 - distance / reach), _weapon);
}

void Bomb::Deactivate() {
    StopRoutines();
    SetUnUse();
    Object().SetActive(false);
}
