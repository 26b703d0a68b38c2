#include "game/weapons/bomb.h"

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics.h"
#include "engine/sound/sound.h"
#include "game/contracts/fight.h"
#include "game/contracts/layers.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/shell/game.h"

COMPONENT(Bomb)
COMPONENT(Explotion)
COMPONENT(Projectile)
INTERFACE(IBlastable)

void Bomb::Init(Teams team, IActor* attacker) {
    _team = team;
    _attacker = attacker;
}
void Bomb::Init(const Bombs_Config::Upgrade& upgrade) {
    Dmg = upgrade.damage;
    RadiusCheck = upgrade.radiusCheck;
    LifeTime = upgrade.lifeTime;
    Explosion_Radius = upgrade.explosionRadius;
    Explosion_Force = upgrade.explosionForce;
}
void Bomb::SetDmgPlayer(bool value) {
    _layerMask = Physics::Mask(Layers::Enemy, Layers::Scraps, Layers::HollowObjs, Layers::DestObjs) | (value ? Physics::Mask(Layers::Player) : 0);
}

void Bomb::OnEnabled() {
    _powerShake = Explosion_Force / 1500;
    GetTransform().SetLocalScale(Vec3::One());
    _active = false;
}
void Bomb::OnDisabled() {
    if (Rigidbody_RB) {
        Rigidbody_RB->SetKinematic(true); // drops its motion
        Rigidbody_RB->SetKinematic(false);
    }
    StopCoroutines();
}

void Bomb::StartDelayToBoom() {
    if (LifeTime > 0) _fuse = Start(Fuse());
}
Routine Bomb::Fuse() {
    co_await Seconds(LifeTime);
    Boom(true);
}

void Bomb::SetBombPlace_Effect() {
    _bombPlace = PoolV2::Get<GFX>(BombPlace_Effect);
    if (!_bombPlace) return;
    const Transform& place = BombPlace_Connector ? *BombPlace_Connector : GetTransform();
    _bombPlace->GetTransform().SetPose(place.GetPose());
    _bombPlace->Object().SetActive(true);
}

IActor* Bomb::FindOpponent(int objectId) const {
    for (IActor* actor : Fight::GetActors())
        if (actor->GetGameObjectInstanceID() == objectId)
            return EntitiesEnurableHandler::IsValid(actor) && TeamsUtility::IsOpponent(_team, actor->Team()) ? actor : nullptr;
    return nullptr;
}
void Bomb::OnTriggerEnter(Collider& other) {
    if (_active && Game::CurrentState() == Game::GameState::Level && FindOpponent(other.Object().Id())) Boom(true);
}

void Bomb::OnContactEnter(const Contact& contact) {
    if (Dot(contact.relativeVelocity, contact.normal) > 1.5f) Sound::PlayOnce("event:/Weapons/Bombs/bounce", GetTransform().Position());
}

void Bomb::Boom(bool deactivate) {
    _active = false;
    StopCoroutines();
    if (Explosion_On) Blast();
    onBoom();
    if (deactivate) Deactivate();
}

void Bomb::Blast() {
    const Vec3 center = GetTransform().Position() + Vec3{0, Explosion_CenterYOffset, 0};
    BoomsHandler::OnBoom(center, _powerShake);
    if (Explosion_effect != Pool::Exp::none)
        if (auto* effect = PoolV2::Get<BasePoolElement>(Explosion_effect)) {
            effect->GetTransform().SetPose({GetTransform().Position(), Quat()});
            effect->Object().SetActive(true);
        }
    const auto state = Game::CurrentState();
    if (state != Game::GameState::Level && state != Game::GameState::TestRoom) return;

    Collider* found[50];
    const int count = Physics::OverlapSphere(center, RadiusCheck, found, _layerMask);
    std::vector<Ref<Collider>> hits(found, found + count); // one death may take others away
    for (const auto& hit : hits) {
        if (!hit) continue;
        const int id = hit->Object().Id();
        if (state == Game::GameState::TestRoom) {
            if (auto* target = hit->Object().Get<IActor>())
                target->TakeDamage(nullptr, Contracts::Car::DamageType::Bomb,
                                   CalcDamage(hit->Object().GetTransform().Position(), target->RadiusBody()));
        } else if (IActor* actor = FindOpponent(id)) HitActor(*actor, *hit, center);
        else if (!hit->Object().Get<IActor>() || hit->Object().Get<IBlastable>()) HitThing(*hit, center);
    }
}

float Bomb::CalcDamage(Vec3 target, float radiusBody) const {
    const float distance =
        std::clamp(Distance(GetTransform().Position(), target) - (_radiusBombBody + radiusBody), 0.01f, std::max(0.01f, RadiusCheck));
    return Dmg - Dmg * distance / RadiusCheck;
}

void Bomb::HitActor(IActor& actor, Collider& collider, Vec3 center) {
    if (Body* body = actor.Rigidbody())
        body->AddExplosionForce(Explosion_Force * (collider.Object().Tag() == "Drone" ? 0.25f : 1), center, Explosion_Radius);
    if (actor.CurrentActorType() == ActorType::Boss && !setDmgBoss) return;
    const Ref<Bomb> self = this;
    actor.TakeDamage(_attacker.Get(), Contracts::Car::DamageType::Bomb, CalcDamage(collider.Object().GetTransform().Position(), actor.RadiusBody()),
                     [self](IActor& victim) {
                         if (self) self->onKill(victim);
                     });
}

void Bomb::HitThing(Collider& collider, Vec3 center) {
    const Ref<SceneObject> object = &collider.Object();
    const Ref<Body> body = collider.AttachedBody();
    bool isPushed = object->Tag() != "Ruby";
    for (auto* thing : object->GetAll<IBlastable>()) {
        isPushed = isPushed && thing->IsPushed();
        thing->OnBlast(GetTransform().Position());
        if (!object) return;
    }
    if (isPushed && body) body->AddExplosionForce(Explosion_Force, center, Explosion_Radius);
}

void Bomb::Deactivate() {
    if (_bombPlace) _bombPlace->Object().SetActive(false);
    _bombPlace = nullptr;
    StopRoutines();
    onDeactive(*this);
    SetUnUse();
    Object().SetActive(false);
}
