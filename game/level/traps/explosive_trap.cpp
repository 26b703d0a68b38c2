#include "game/level/traps/explosive_trap.h"

#include "engine/core/random.h"
#include "engine/render/particles.h"
#include "game/contracts/fight.h"
#include "game/foundation/pool_v2.h"
#include "game/level/destructibles/destruct_object.h"

COMPONENT(Trap_ExplosionDamage)
COMPONENT(Trap_ExplosionStation_Flame)

void Trap_ExplosionDamage::OnEnabled() {
    _isActive = true;
    if (ContainerToDestroy) ContainerToDestroy->SetActive(true);
    for (const auto& scrap : StickyFlamingScraps) scrap->Object().SetActive(false);
    for (const auto& object : DestructObjects)
        if (object) object->IsFreezedDestruct = true;
}
void Trap_ExplosionDamage::OnCarEnter(Car&, const std::string&) { Destruct(); }
Routine Trap_ExplosionDamage::ExplodeSoon() {
    co_await Seconds(0.15f);
    Destruct();
}

void Trap_ExplosionDamage::Destruct() {
    if (!std::exchange(_isActive, false)) return;
    const Vec3 position = GetTransform().Position(), center = position + Vec3::Up() * Explosion_CenterYOffset;
    if (ContainerToDestroy) ContainerToDestroy->SetActive(false);
    PoolV2::Show(Explosion_effect, {position, Quat()});
    BoomsHandler::OnBoom(center, Explosion_Force / 1500);

    Blast{center, Explosion_Radius, Explosion_Force, Explosion_Radius}.GoOff([this](IActor& victim) {
        if (victim.CurrentActorType() == ActorType::Wagon) return;
        const float distance = std::min(Distance(GetTransform().Position(), victim.Position()), Explosion_Radius);
        victim.TakeDamage(nullptr, Car::DamageType::Explotion, Damage * (1 - distance / Explosion_Radius));
    });
    for (const auto& object : DestructObjects) {
        if (!object) continue;
        object->IsFreezedDestruct = false;
        object->Destruct();
    }
    for (const auto& scrap : StickyFlamingScraps) DropScrap(*scrap);
    Start(End());
}
void Trap_ExplosionDamage::DropScrap(Trap_ExplosionStation_Flame& scrap) const {
    Transform& transform = scrap.GetTransform();
    transform.SetPose(
        {GetTransform().Position() + Vec3::Up() * 0.35f, Quat::Euler(-Random::Range(MinAngleX, MaxAngleX), Random::Range(0.0f, 360.0f), 0)});
    scrap.Object().SetActive(true);
    scrap.RB->AddForce(transform.Forward() * FlamingScraps_Force);
    scrap.Burn(Damage_Flame, Damage_FlameTime, Flames_LifeTime);
}
Routine Trap_ExplosionDamage::End() {
    co_await Seconds(Flames_LifeTime);
    Object().SetActive(false);
}

void Trap_ExplosionStation_Flame::Burn(float damage, float damageTime, float lifeTime) {
    Damage = damage;
    DamageTime = damageTime;
    for (const auto& particles : Particles) particles->Play();
    Start(BurnOut(lifeTime));
}
Routine Trap_ExplosionStation_Flame::BurnOut(float lifeTime) {
    co_await Seconds(lifeTime - 0.5f);
    for (const auto& particles : Particles) particles->Stop();
}
void Trap_ExplosionStation_Flame::OnCarEnter(Car& car, const std::string&) { car.Flame(DamageTime, Damage, Pool::GFXs::burning_blazingFire_medium); }
