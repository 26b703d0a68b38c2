#include "game/weapons/bullet.h"

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/contracts/layers.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/weapons/bomb.h"

COMPONENT(Bullet)

namespace {
using DamageType = Contracts::Car::DamageType;

int Steps(float seconds) { return int(seconds * GameFuncs::FRAMES_IN_1_SECOND); }
IActor* FindActor(const Collider& collider) {
    const auto actors = Fight::GetActors();
    return EntitiesEnurableHandler::FindByInstanceId(actors, collider.Object().Id());
}
void Push(const Collider& collider, float force, Vec3 center, float radius) {
    if (Body* body = collider.AttachedBody()) body->AddExplosionForce(force, center, radius);
}
}

void Bullet::Init(Teams team, IActor* target, float dmg, std::function<void(Vec3)> onCollision) {
    _team = team;
    Target = target;
    Dmg = dmg;
    _onCollision = std::move(onCollision);
}

void Bullet::OnEnabled() {
    GetTransform().SetLocalScale(Vec3::One());
    Object().SetLayer(Layers::NoCollision);
    _lastPosition = GetTransform().Position();
    _isNeedCheckCollision = true;
    _steps = 0;
}

void Bullet::OnStep() {
    Transform& transform = GetTransform();
    transform.Translate(transform.Forward() * SpeedAcseleration);
    if (AvtoTargeting && _steps >= Steps(TimeToRotate) && Target && Target->IsActive()) TurnToTarget();
    if (++_steps == Steps(LifeTime)) return Boom(transform.Position());
    if (_isNeedCheckCollision) CheckCollision();
}

void Bullet::TurnToTarget() {
    const Quat from = GetTransform().Rotation(), to = Quat::Look(Target->Position() - GetTransform().Position());
    const float angle = Angle(from, to);
    GetTransform().SetRotation(angle > RotateSpeed ? Slerp(from, to, RotateSpeed / angle) : to);
}

void Bullet::CheckCollision() {
    const Vec3 from = std::exchange(_lastPosition, GetTransform().Position()), way = _lastPosition - from;
    RayHit hits[16];
    const int count = Physics::RaycastAll(from, way, way.Length(), hits, Physics::AllLayers, false);
    for (int i = 0; i < count && _isNeedCheckCollision; ++i)
        if (hits[i].collider->IsRunning() && Hit(*hits[i].collider, hits[i].point)) _isNeedCheckCollision = false;
}

std::function<void(IActor&)> Bullet::KillCallback() {
    return [self = Ref<Bullet>(this)](IActor& victim) {
        if (self) self->onKill(victim);
    };
}

bool Bullet::Hit(Collider& other, Vec3 point) {
    const int layer = other.Object().Layer();
    bool counts = false;
    if (Game::CurrentState() == Game::GameState::TestRoom) {
        auto* target = other.Object().Get<IActor>();
        if (target) target->TakeDamage(BulletFromCar.Get(), DamageType::Bullet, Dmg);
        counts = target != nullptr;
    } else if (IActor* actor = FindActor(other); EntitiesEnurableHandler::IsValid(actor) && TeamsUtility::IsOpponent(_team, actor->Team())) {
        actor->TakeDamage(BulletFromCar.Get(), DamageType::Bullet, Dmg, KillCallback());
        counts = true;
    } else if (layer == Layers::HollowObjs || layer == Layers::DestObjs) {
        for (auto* thing : other.Object().GetAll<IBlastable>()) thing->OnBlast(point);
        counts = true;
    }
    if (_onCollision) _onCollision(point);
    ShowImpact(point);
    Boom(point);
    return counts;
}

void Bullet::ShowImpact(Vec3 point) {
    if (ProjectileImpact == Pool::ProjectilesImpacts::none) return;
    auto* impact = PoolV2::Get<GFX>(ProjectileImpact);
    if (!impact) return;
    impact->GetTransform().SetPose({point, Quat::Look(GetTransform().Position() - GetTransform().Forward() * 5 - point)});
    impact->Object().SetActive(true);
}

void Bullet::Boom(Vec3 point) {
    if (Explosion_On) Blast();
    if (Explosion_effect != Pool::Exp::none) ShowExplosion(point);
    Deactivate();
}

void Bullet::Blast() {
    const auto state = Game::CurrentState();
    if (state != Game::GameState::Level && state != Game::GameState::TestRoom) return;
    const Vec3 center = GetTransform().Position() + Vec3{0, Explosion_CenterYOffset, 0};
    Collider* found[25];
    const int count = Physics::OverlapSphere(center, Explosion_Radius, found,
                                             Physics::Mask(Layers::Enemy, Layers::EnemyDeath, Layers::Object, Layers::ObjectOff, Layers::HollowObjs,
                                                           Layers::HollowScraps, Layers::DestObjs));
    const std::vector<Ref<Collider>> hits(found, found + count); // one death may take others away
    for (const auto& hit : hits) {
        if (!hit) continue;
        if (state == Game::GameState::Level) {
            BlastActor(*hit, center);
        } else if (auto* target = hit->Object().Get<IActor>()) {
            const float distance = std::min(Distance(GetTransform().Position(), hit->GetTransform().Position()), Dmg_RadiusCheck);
            target->TakeDamage(BulletFromCar.Get(), DamageType::Bullet, Dmg - Dmg * distance / Dmg_RadiusCheck);
        }
    }
}

/// Only the blasts of players' bullets hurt; all of them push.
void Bullet::BlastActor(Collider& collider, Vec3 center) {
    const bool fromPlayer = BulletFromCar && BulletFromCar->CurrentActorType() == ActorType::Player;
    IActor* actor = fromPlayer ? FindActor(collider) : nullptr;
    if (!actor) return Push(collider, Explosion_Force, center, Explosion_Radius);
    if (actor->Team() == _team || actor->IsDeath()) return;
    Push(collider, Explosion_Force, center, Explosion_Radius);
    actor->TakeDamage(BulletFromCar.Get(), DamageType::Bullet, Dmg, KillCallback());
}

void Bullet::ShowExplosion(Vec3 point) {
    auto* effect = PoolV2::Get<BasePoolElement>(Explosion_effect);
    if (!effect) return;
    RayHit ground;
    const auto* explotion = dynamic_cast<Explotion*>(effect);
    if (explotion && explotion->magnetizeToPointGround &&
        Physics::Raycast(point, -Vec3::Up(), 2, ground, Physics::Mask(Layers::Object, Layers::Ground)))
        point = ground.point;
    effect->GetTransform().SetPose({point, Quat()});
    effect->Object().SetActive(true);
}

void Bullet::Deactivate() {
    _onCollision = {};
    onDeactive(*this);
    Object().SetActive(false);
}

void Bullet::OnDisabled() {
    BulletFromCar = nullptr;
    Object().SetLayer(Layers::NoCollision);
    SetUnUse();
}
