#include "game/weapons/rams/ram_kinds.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/time.h"
#include "game/contracts/fight.h"
#include "game/data/config/equipment_tables.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/foundation/pool_v2.h"
#include "game/weapons/hits.h"

#include <algorithm>

COMPONENT(Car_Saw)
COMPONENT(Ram_Drill)
COMPONENT(Car_Flamer)
COMPONENT(Ram_SnowShowel)
COMPONENT(Car_Pusher)
COMPONENT(Car_Shocker)
COMPONENT(Car_Bomber)
COMPONENT(Car_MachinRam)

using DamageType = Contracts::Car::DamageType;
using Values = Gadgets_RamsConfig::Upgrade;

void ReloadingRam::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    const auto& values = As<Values>(upgrade);
    _dmg = values.Damage;
    _timeReload = values.TimeReload;
    _forcePush = values.ForcePush;
    AbstractRam::Init(upgrade, equipmentable);
}
void ReloadingRam::Activate(bool activate) {
    AbstractRam::Activate(activate);
    _reload.Stop();
    if (ShowAnimator && _shown) ShowAnimator->SetBool(_shown, false);
}
void ReloadingRam::StartReload(std::string_view shown, float shownFor) {
    _shown = NameId(shown);
    _reload.Stop();
    _reload = Start(Reload(_shown, shownFor > 0 ? shownFor : _timeReload));
}
Routine ReloadingRam::Reload(uint32_t shown, float shownFor) {
    if (ShowAnimator) ShowAnimator->SetBool(shown, true);
    co_await Seconds(shownFor);
    if (ShowAnimator) ShowAnimator->SetBool(shown, false);
    co_await Seconds(std::max(0.0f, _timeReload - shownFor));
    if (_timeReload > 3) Sound::PlayOnce("event:/Weapons/Rams/charged", GetTransform().Position());
}

void Car_Pusher::OnTriggerStay(Collider& other) {
    IActor* victim = IsLoaded() && Fight::IsGamePlay() ? FindVictim(other, _team) : nullptr;
    if (!victim) return;
    if (Body* body = victim->Rigidbody()) body->AddForce(GetTransform().Forward() * _forcePush);
    Sound::PlayOnce("event:/Weapons/Rams/pusher", GetTransform().Position());
    StartReload("is_ATTACK", 0.5f);
    victim->TakeDamage(nullptr, DamageType::Ram, _dmg, weapon);
}

void Car_Shocker::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    _timeShock = As<Values>(upgrade).Time;
    ReloadingRam::Init(upgrade, equipmentable);
}
void Car_Shocker::OnTriggerEnter(Collider& other) {
    IActor* victim = IsLoaded() && Fight::IsGamePlay() ? FindVictim(other, _team) : nullptr;
    auto* shockable = dynamic_cast<IShockable*>(victim);
    if (!shockable) return;
    Sound::PlayOnce("event:/Weapons/Rams/shocker", GetTransform().Position());
    StartReload("is_RECHARGE");
    shockable->Shock(_timeShock, _dmg, weapon);
}

void Car_Bomber::OnTriggerEnter(Collider& other) {
    if (!IsLoaded() || !Fight::IsGamePlay() || !other.Object().Get<IActor>()) return;
    StartReload("is_RELOAD");
    const Vec3 center = (ExpPoint ? *ExpPoint : GetTransform()).Position();
    PoolV2::Show(ExplosionEffect, {center, Quat()});
    Blast blast{center, ExplosionRadius, _forcePush, ExplosionRadius, _team};
    blast.isSparingFriends = true;
    blast.GoOff([this](IActor& victim) {
        const float distance = std::clamp(Distance(GetTransform().Position(), victim.Position()), 0.01f, ExplosionRadius);
        victim.TakeDamage(nullptr, DamageType::Ram, _dmg * (1 - distance / ExplosionRadius), weapon);
    });
}

void GrindingRam::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    _dmgPerFrame = As<Values>(upgrade).Damage;
    AbstractRam::Init(upgrade, equipmentable);
}
void GrindingRam::Activate(bool activate) {
    AbstractRam::Activate(activate);
    if (studioEventEmitterController) studioEventEmitterController->SetPlaying(activate); // some rams can be heard while idle, too
}
void GrindingRam::OnTriggerStay(Collider& other) {
    if (!_active || !Fight::IsGamePlay()) return;
    IActor* victim = FindVictim(other, _team);
    if (!victim && !IsScratching(other.Object())) return;
    if (_sinceWork > timeToOFF) ShowWork(true);
    _sinceWork = 0;
    if (victim) Grind(*victim);
}
void GrindingRam::Grind(IActor& victim) { victim.TakeDamage(nullptr, DamageType::Ram, _dmgPerFrame, weapon); }
void GrindingRam::OnFrame() {
    if (_sinceWork > timeToOFF) return;
    _sinceWork += Time::Delta();
    if (_sinceWork > timeToOFF) ShowWork(false);
}
void GrindingRam::ShowWork(bool works) {
    if (studioEventEmitterController) studioEventEmitterController->SetParameter("is_ON", works ? 1 : 0);
    if (Sparks) works ? Sparks->Play() : Sparks->Stop();
}

bool Ram_Drill::IsScratching(const SceneObject& object) const {
    return object.Layer() == Layers::Object || object.Layer() == Layers::HollowObjs || object.Layer() == Layers::DestObjs;
}

void Car_Flamer::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    const auto& values = As<Values>(upgrade);
    _timeFlame = values.Time;
    _timeReload = values.TimeReload;
    GrindingRam::Init(upgrade, equipmentable);
}
void Car_Flamer::OnStep() { _untilIgnition -= Time::Delta(); }
void Car_Flamer::Grind(IActor& victim) {
    auto* flammable = dynamic_cast<IFlamable*>(&victim);
    victim.TakeDamage(nullptr, DamageType::Flame, _dmgPerFrame, weapon);
    if (!flammable || _untilIgnition > 0 || !EntitiesEnurableHandler::IsValid(&victim)) return;
    _untilIgnition = _timeReload;
    flammable->Flame(_timeFlame, _dmgPerFrame, flameType, weapon.NotForWeek());
}

void Ram_SnowShowel::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    _dmgPerFrame = As<Values>(upgrade).Damage;
    AbstractRam::Init(upgrade, equipmentable);
}
void Ram_SnowShowel::OnFrame() { _sinceSound += Time::Delta(); }
void Ram_SnowShowel::OnTriggerEnter(Collider& other) {
    IActor* victim = _active && Fight::IsGamePlay() ? FindVictim(other, _team) : nullptr;
    if (!victim) return;
    victim->TakeDamage(nullptr, DamageType::Ram, _dmgPerFrame, weapon);
    if (_sinceSound < timeToNextPlayOneShot) return;
    _sinceSound = 0;
    Sound::PlayOnce(refSound_Hit, GetTransform().Position());
}

void Car_MachinRam::Init(const AbstractEquipmentUpgrade& upgrade, IEquipmentable& equipmentable) {
    const auto& values = As<Gadgets_RamsConfig::UpgradeRamBullet>(upgrade);
    ShootingRate_Sec = values.ShootingRate_Sec;
    LineBullets = std::max(1, values.bulletsLine);
    if (Gun) {
        Gun->BulletType = values.BulletType;
        Gun->Damage = values.Damage;
        Gun->BulletsNum = values.bulletsNum;
    }
    AbstractRam::Init(upgrade, equipmentable);
}
void Car_MachinRam::OnEnabled() {
    AbstractRam::OnEnabled();
    _targets.clear(); // `OnTriggerEnter` is called again for targets that are still there
    Start(Shoot());
}
void Car_MachinRam::OnTriggerEnter(Collider& other) {
    if (_active && Fight::IsGamePlay() && IsTarget(other)) _targets.push_back(&other);
}
void Car_MachinRam::OnTriggerExit(Collider& other) { std::erase(_targets, &other); }
bool Car_MachinRam::IsTarget(const Collider& other) const {
    const int layer = other.Object().Layer();
    return layer == Layers::HollowObjs || layer == Layers::DestObjs || FindVictim(other, _team);
}
Routine Car_MachinRam::Shoot() {
    // Check the targets again before each volley: `OnTriggerExit` isn't called for colliders that were removed or switched off, for
    // example those of wrecks.
    const auto isThere = [this](const Ref<Collider>& target) { return target && target->IsRunning() && IsTarget(*target); };
    for (;; co_await NextFrame()) {
        const bool hasTarget = std::ranges::any_of(std::exchange(_targets, {}), isThere);
        if (!hasTarget || !_active || !Gun) continue;
        Gun->Init(_team);
        Gun->weapon = weapon;
        if (ShowAnimator) ShowAnimator->SetBool(GameConstants::AnimatorParam_IsAttack, true);
        co_await Seconds(freezTimeBeforeShoot);
        for (int i = 0; i < LineBullets; ++i) {
            Gun->Shoot();
            co_await Seconds(TimeInLineToNext);
        }
        if (ShowAnimator) ShowAnimator->SetBool(GameConstants::AnimatorParam_IsAttack, false);
        _targets.clear();
        co_await Seconds(ShootingRate_Sec - freezTimeBeforeShoot);
    }
}
