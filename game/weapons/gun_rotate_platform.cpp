#include "game/weapons/gun_rotate_platform.h"

#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/data/config/equipment_tables.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/shell/game.h"

COMPONENT(Gun_RotatePlatform)

namespace {
constexpr float Nowhere = 99999;

/// Adds `angle` to `from`, but at most `speed` degrees. `sector` limits the result: it's the sine of half the largest angle to either
/// side, or 1 for no limit.
float Step(float from, float angle, float speed, float sector) {
    from = WrapAngle(from);
    const float limit = 2 * std::asin(std::min(1.0f, sector)) * RadToDeg;
    if (sector < 1) angle = std::clamp(from + angle, -limit, limit) - from;
    return from + std::clamp(angle, -speed, speed);
}
}

void Gun_RotatePlatform::Init(Teams team) {
    _team = team;
    for (const auto& mount : Guns)
        if (mount.Gun) mount.Gun->Init(_team);
}

void Gun_RotatePlatform::GenerateGuns(Car& car) { _thisGunOnCar = &car; }

void Gun_RotatePlatform::OnEnabled() {
    if (ShowAnimator) ShowAnimator->SetKeepsState(true);
    if (GunOnEnemy) StartOnEnemy();
}
void Gun_RotatePlatform::OnDisabled() { _initing = IsRunnedCheckTarget = false; }

void Gun_RotatePlatform::Init() {
    _initing = true;
    if (!_haveGun) SetAnimator(false, _isBasket);
    if (Object().IsActive()) Start(ActivateLater());
}
Routine Gun_RotatePlatform::ActivateLater() {
    co_await Seconds(3);
    ActivateGuns(true);
}

void Gun_RotatePlatform::StartOnEnemy() {
    _initing = true;
    Target = nullptr; // a pooled car still has its last target
    StatePossZero();
    SetAnimator(true, false);
    Start(ActivateLater());
    Start(CheckPlayer());
}

// Guns

void Gun_RotatePlatform::ReInit(const EquipmentSlots& turretsSlots, Teams team) {
    _team = team;
    _mounting.Stop();
    if (Game::CurrentState() == Game::GameState::CarsSlots && Object().IsActive()) _mounting = Start(ReInitLater(turretsSlots));
    else ReInitGuns(turretsSlots);
}
Routine Gun_RotatePlatform::ReInitLater(EquipmentSlots turretsSlots) {
    SetAnimator(false, _isBasket);
    co_await Seconds(1);
    ReInitGuns(turretsSlots);
}

void Gun_RotatePlatform::ReInitGuns(const EquipmentSlots& turretsSlots) {
    _haveGun = GunOnEnemy;
    if (GunOnEnemy) return;
    for (auto& mount : Guns) {
        if (!mount.Connector) continue;
        mount.Connector->DestroyChildren();
        mount.Gun = nullptr;
        const auto slot = std::ranges::find_if(turretsSlots, [&](const auto& each) { return each->slotID == mount.Slot_ID; });
        if (slot == turretsSlots.end() || !(*slot)->IsBusy()) continue;
        mount.Gun = CreateGun(*mount.Connector, (*slot)->EquipmentData.id, (*slot)->EquipmentData.tier);
        if (!mount.Gun) continue;
        mount.Gun->BulletFromCar = _thisGunOnCar;
        mount.Gun->weapon = {_thisGunOnCar, EquipmentType::Turret};
        _haveGun = true;
    }
    SetAnimator(_haveGun, _isBasket);
}

Gun_Controller* Gun_RotatePlatform::CreateGun(Transform& connector, int id, int tier) {
    const auto* row = Gadgets_GunsConfig::Instance().GetGun_ID(id);
    SceneObject* object = row && tier >= 1 && tier <= int(row->Upgrades.size()) ? Templates::Make(row->Path, &connector) : nullptr;
    auto* gun = object ? object->Get<Gun_Controller>() : nullptr;
    if (!gun) {
        Log::Error("There is no turret {} of tier {}", id, tier);
        return nullptr;
    }
    object->GetTransform().SetLocalPosition({});
    object->GetTransform().SetLocalRotation({});
    const auto& upgrade = row->GetUpgradeByTier(tier);
    gun->Init(_team, upgrade.BulletType, upgrade.ShootingRate_Sec, upgrade.Damage, upgrade.ShootingRadius);
    gun->LineBullets = upgrade.bulletsLine;
    gun->BulletsNum = upgrade.bulletsNum;
    return gun;
}

bool Gun_RotatePlatform::IsGunEquiped() const {
    return std::ranges::any_of(Guns, [](const ConnectorClass& mount) { return bool(mount.Gun); });
}
void Gun_RotatePlatform::SetDamage(float damage) {
    for (const auto& mount : Guns)
        if (mount.Gun) mount.Gun->Damage = damage;
}
void Gun_RotatePlatform::Aim(IActor* target, float distance) {
    for (const auto& mount : Guns)
        if (mount.Gun) mount.Gun->SetTarget(target, distance);
}
void Gun_RotatePlatform::ActivateGuns(bool activate) {
    for (const auto& mount : Guns) {
        if (!mount.Gun) continue;
        mount.Gun->Activate(activate && !_isBasket);
        if (_isBasket) mount.Gun->SetTarget(nullptr, Nowhere);
    }
}

void Gun_RotatePlatform::SetAnimator(bool showsGuns, bool showsBasket) {
    if (!ShowAnimator) return;
    ShowAnimator->SetBool("is_ON", showsGuns);
    ShowAnimator->SetBool("is_BASKET", showsBasket);
}
void Gun_RotatePlatform::Show() { SetAnimator(true, false); }
void Gun_RotatePlatform::ShowBasket() {
    _isBasket = true;
    ActivateGuns(false);
    for (const auto& mount : Guns)
        if (mount.Connector) mount.Connector->Object().SetActive(false); // hides the guns to make room for the object that the car carries
    if (RotatePlatform) RotatePlatform->SetLocalRotation({});
    SetAnimator(false, true);
}
void Gun_RotatePlatform::HideBasket() {
    _isBasket = false;
    for (const auto& mount : Guns)
        if (mount.Connector) mount.Connector->Object().SetActive(true);
    ActivateGuns(true);
    SetAnimator(IsGunEquiped(), false);
}
void Gun_RotatePlatform::StatePossZero() {
    if (RotateBarrel) RotateBarrel->SetLocalRotation({});
    if (RotatePlatform) RotatePlatform->SetLocalRotation({});
}

// Radar

void Gun_RotatePlatform::Refresh() {
    if (!IsGunEquiped()) return StopCheckTarget();
    if (!IsRunnedCheckTarget) RunCheckTarget();
    if (!_initing) Init();
}
void Gun_RotatePlatform::RunCheckTarget() {
    if (IsRunnedCheckTarget) {
        Log::Error("Gun_RotatePlatform Can not call RunCheckTarget when IsRunnedCheckTarget = True");
        return;
    }
    IsRunnedCheckTarget = true;
    _radar.Stop();
    if (Object().IsActive()) _radar = Start(CheckTarget());
}
void Gun_RotatePlatform::StopCheckTarget() {
    IsRunnedCheckTarget = false;
    _radar.Stop();
}

Routine Gun_RotatePlatform::CheckTarget() {
    using namespace EntitiesEnurableHandler;
    for (;;) {
        co_await Seconds(Radar_TimeToNextCheck);
        const Vec3 position = GetTransform().Position();
        const auto fighters =
            FilterWithoutActorTypes(FilterByValid(Fight::GetActors()), std::array{ActorType::Civil, ActorType::Wagon, ActorType::Dron});
        IActor* nearest = Nearest(FilterByDist(FilterByTeams(fighters, TeamsUtility::GetOpponentTeams(_team)), position, Radar_Radius), position);
        Target = nearest;
        if (nearest) _distToCurrentTaget = Distance(nearest->Position(), position);
        Aim(nearest, _distToCurrentTaget);
    }
}

/// Targets only the player. When the player leaves the radar's range, the guns keep their last target and distance, and so may go on
/// shooting.
Routine Gun_RotatePlatform::CheckPlayer() {
    for (;;) {
        co_await Seconds(Radar_TimeToNextCheck);
        const auto actors = Fight::GetActors();
        const auto found = std::ranges::find(actors, ActorType::Player, &IActor::CurrentActorType);
        if (found == actors.end()) continue;
        IActor* player = *found;
        _distToCurrentTaget = Distance(player->Position(), GetTransform().Position());
        Target = _distToCurrentTaget < Radar_Radius && !_isBasket ? player : nullptr;
        if (Target) Aim(Target.Get(), _distToCurrentTaget);
    }
}

// Turning

void Gun_RotatePlatform::OnStep() {
    if (!_initing || !Fight::IsGamePlay() || _isBasket) return;
    if (Target) {
        _restTime = 0;
        const Vec3 aim = FindAim();
        if (RotatePlatform) TurnPlatform(aim);
        if (RotateBarrel) TurnBarrel(aim);
    } else if (RotateToNormal_TimeToRotate > 0 && (_restTime += Time::Delta()) > RotateToNormal_TimeToRotate) TurnBack();
}

/// Returns the center of the target, with a lead for its movement.
Vec3 Gun_RotatePlatform::FindAim() {
    const Vec3 position = Target->Position(), from = std::exchange(_lastTargetPossition, position);
    const Vec3 aim = Target->PhysicGlobalWorldBounds().Center();
    const bool isKnown = std::exchange(_lastTarget, Target->GetGameObjectInstanceID()) == Target->GetGameObjectInstanceID();
    return Rotate_PredictionTarget && isKnown ? aim + (position - from) * (_distToCurrentTaget * Rotate_PredictionMultiplier) : aim;
}

void Gun_RotatePlatform::TurnPlatform(Vec3 aim) {
    const Vec3 direction = RotatePlatform->InverseTransformDirection(aim - RotatePlatform->Position());
    const float yaw = RotatePlatform->LocalEulerAngles().y;
    RotatePlatform->SetLocalEulerAngles(
        {0, Step(yaw, std::atan2(direction.x, direction.z) * RadToDeg, RotateSpeed_Platform, RotatePlatform_Sector), 0});
}
void Gun_RotatePlatform::TurnBarrel(Vec3 aim) {
    const Vec3 direction = RotateBarrel->InverseTransformDirection(aim - Muzzle().Position());
    const float pitch = RotateBarrel->LocalEulerAngles().x, lift = std::atan2(direction.y, direction.Flat().Length()) * RadToDeg;
    RotateBarrel->SetLocalEulerAngles({Step(pitch, -lift, RotateSpeed_Barrel, RotateBarrel_Sector), 0, 0});
}
const Transform& Gun_RotatePlatform::Muzzle() const {
    if (RotateBarrel_Point) return *RotateBarrel_Point;
    const auto mount = std::ranges::find_if(Guns, [](const ConnectorClass& each) { return bool(each.Gun); });
    return mount == Guns.end() ? *RotateBarrel : mount->Gun->Muzzle();
}

void Gun_RotatePlatform::TurnBack() {
    const auto back = [](float angle, float speed) { return Step(angle, -WrapAngle(angle), speed, 1); };
    if (RotatePlatform) RotatePlatform->SetLocalEulerAngles({0, back(RotatePlatform->LocalEulerAngles().y, RotateSpeed_Platform), 0});
    if (RotateBarrel) RotateBarrel->SetLocalEulerAngles({back(RotateBarrel->LocalEulerAngles().x, RotateSpeed_Barrel), 0, 0});
}
