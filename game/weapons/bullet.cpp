#include "game/weapons/bullet.h"

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/car.h"
#include "game/contracts/game_states.h"
#include "game/foundation/vector_helper.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/weapons/bomb.h"
#include "game/weapons/hits.h"

#include <optional>

COMPONENT(Bullet)

using DamageType = Contracts::Car::DamageType;

static int Steps(float seconds) { return int(seconds * GameFuncs::FRAMES_IN_1_SECOND); }

void Bullet::Init(Teams team, IActor* target, float dmg, const Weapon& weapon, std::function<void(Vec3)> onEnd) {
    _team = team;
    Target = target;
    Dmg = dmg;
    _weapon = weapon;
    _onEnd = std::move(onEnd);
}

void Bullet::OnEnabled() {
    GetTransform().SetLocalScale(Vec3::One());
    Object().SetLayer(Layers::NoCollision);
    _lastPosition = GetTransform().Position();
    _steps = 0;
}

void Bullet::OnStep() {
    Transform& transform = GetTransform();
    transform.Translate(transform.Forward() * SpeedAcseleration);
    if (AvtoTargeting && _steps >= Steps(TimeToRotate) && Target && Target->IsActive()) TurnToTarget();
    ++_steps;
    if (!CheckCollision() && _steps == Steps(LifeTime)) Boom(transform.Position());
}

void Bullet::TurnToTarget() {
    const Quat wanted = Quat::Look(Target->Position() - GetTransform().Position());
    GetTransform().SetRotation(VectorHelper::RotateTowards(GetTransform().Rotation(), wanted, RotateSpeed));
}

/// Hits everything between the last position and this one, up to the first opponent or breakable object. Walls and friends stop the
/// bullet, too, but don't protect an opponent right behind them.
bool Bullet::CheckCollision() {
    const Vec3 from = std::exchange(_lastPosition, GetTransform().Position()), path = _lastPosition - from;
    RayHit hits[16];
    const int count = Physics::RaycastAll(from, path, path.Length(), hits, Physics::AllLayers, false);
    std::optional<Vec3> end;
    for (const RayHit& hit : std::span(hits, size_t(count))) {
        if (!hit.collider->IsRunning() || IsOwnDrone(*hit.collider)) continue;
        end = hit.point;
        if (Hit(*hit.collider, hit.point)) break;
    }
    if (end) Boom(*end);
    return bool(end);
}
bool Bullet::IsOwnDrone(const Collider& other) const {
    const auto* drone = other.Object().Tag() == "Drone" ? other.Object().Get<IActor>() : nullptr;
    return drone && drone->Team() == _team;
}

bool Bullet::Hit(Collider& other, Vec3 point) {
    const int layer = other.Object().Layer();
    IActor* victim = FindVictim(other, _team);
    const bool isBreakable = !victim && (layer == Layers::HollowObjs || layer == Layers::DestObjs);
    if (victim) victim->TakeDamage(BulletFromCar.Get(), DamageType::Bullet, Dmg, _weapon);
    if (isBreakable)
        for (auto* blastable : other.Object().GetAll<IBlastable>()) blastable->OnBlast(point, _team);
    ShowImpact(point);
    return victim || isBreakable;
}

void Bullet::ShowImpact(Vec3 point) {
    PoolV2::Show(ProjectileImpact, {point, Quat::Look(GetTransform().Position() - GetTransform().Forward() * 5 - point)});
}

void Bullet::Boom(Vec3 point) {
    if (_onEnd) _onEnd(point);
    if (Explosion_On) Explode();
    if (Explosion_effect != Pool::Exp::none) ShowExplosion(point);
    Deactivate();
}

/// The blasts of all bullets push, but only those of players' bullets do damage.
void Bullet::Explode() {
    const bool isTest = Game::CurrentState() == Game::GameState::TestRoom;
    const bool isHurting = isTest || (BulletFromCar && BulletFromCar->CurrentActorType() == ActorType::Player);
    const auto hurt = [this, isTest](IActor& victim) {
        const float distance = isTest ? Distance(GetTransform().Position(), victim.Position()) : 0;
        victim.TakeDamage(BulletFromCar.Get(), DamageType::Bullet, Dmg * (1 - std::min(1.0f, distance / Dmg_RadiusCheck)), _weapon);
    };
    const Vec3 center = GetTransform().Position() + Vec3{0, Explosion_CenterYOffset, 0};
    Blast{center, Explosion_Radius, Explosion_Force, Explosion_Radius, _team, Blast::Everything & ~Physics::Mask(Layers::Player, Layers::Scraps)}
        .GoOff(isHurting ? std::function<void(IActor&)>(hurt) : nullptr);
}

void Bullet::ShowExplosion(Vec3 point) {
    auto* effect = PoolV2::Spawn<BasePoolElement>(Explosion_effect, {point});
    RayHit ground;
    const auto* explotion = dynamic_cast<Explotion*>(effect);
    if (explotion && explotion->magnetizeToPointGround &&
        Physics::Raycast(point, -Vec3::Up(), 2, ground, Physics::Mask(Layers::Object, Layers::Ground)))
        effect->GetTransform().SetPosition(ground.point);
}

void Bullet::Deactivate() {
    _onEnd = {};
    Object().SetActive(false);
}

void Bullet::OnDisabled() {
    BulletFromCar = nullptr;
    Object().SetLayer(Layers::NoCollision);
    SetUnUse();
}
