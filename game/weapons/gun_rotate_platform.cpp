#include "game/weapons/gun_rotate_platform.h"

#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/shell/game.h"

COMPONENT(Gun_RotatePlatform)

namespace {
constexpr float Nowhere = 99999;
void Turn(Transform& part, Vec3 axis, float degrees) { part.SetLocalRotation(part.LocalRotation() * Quat::AngleAxis(degrees, axis)); }
}

// Set up

void Gun_RotatePlatform::Init(Teams team) {
    _team = team;
    for (const auto& mount : Guns)
        if (mount.Gun) mount.Gun->Init(_team);
}

void Gun_RotatePlatform::GenerateGuns(Car& car) { _thisGunOnCar = &car; }

void Gun_RotatePlatform::OnEnabled() {
    if (ShowAnimator) ShowAnimator->SetKeepsState(true);
    if (!RotateBarrel_Point) RotateBarrel_Point = RotateBarrel;
    if (GunOnEnemy) StartOnEnemy();
}
void Gun_RotatePlatform::OnDisabled() {
    _initing = IsRunnedCheckTarget = false;
    onDeactive(*this);
}

void Gun_RotatePlatform::Init() {
    _initing = true;
    if (Game::currentGameScene == Game::Scenes::Garage) RotateToNormal_TimeToRotate = 0;
    if (!_haveGun) SetAnimator(false, _isBasket);
    if (Object().IsActive()) Start(ActivateLater());
}
Routine Gun_RotatePlatform::ActivateLater() {
    co_await Seconds(3);
    ActivateGuns(true);
}

void Gun_RotatePlatform::StartOnEnemy() {
    for (const auto& mount : Guns)
        if (mount.Gun) mount.Gun->GunOnEnemy = true;
    _initing = true;
    SetAnimator(true, false);
    Start(ActivateLater());
    Start(CheckPlayer());
}

// Guns

void Gun_RotatePlatform::ReInit(const EquipmentSlots& turretsSlots, Teams team) {
    _team = team;
    _mounting.Stop();
    _isReInitingGuns = false;
    if (Game::CurrentState() == Game::GameState::CarsSlots && Object().IsActive()) _mounting = Start(ReInitLater(turretsSlots));
    else ReInitGuns(turretsSlots);
}
Routine Gun_RotatePlatform::ReInitLater(EquipmentSlots turretsSlots) {
    SetAnimator(false, _isBasket);
    _isReInitingGuns = true;
    co_await Seconds(1);
    ReInitGuns(turretsSlots);
    co_await Seconds(1);
    _isReInitingGuns = false;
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
        mount.Gun->onKill.Add(*this, [this](IActor& victim) { onKill(victim); });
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
        if (!_isBasket) continue;
        mount.Gun->SetTarget(nullptr, Nowhere);
        mount.Gun->DeActivate();
    }
}

void Gun_RotatePlatform::SetAnimator(bool isOn, bool isBasket) {
    if (!ShowAnimator) return;
    ShowAnimator->SetBool("is_ON", isOn);
    ShowAnimator->SetBool("is_BASKET", isBasket);
}
void Gun_RotatePlatform::Show() { SetAnimator(true, false); }
void Gun_RotatePlatform::ShowBasket() {
    if (!ShowAnimator) return;
    _isBasket = true;
    ActivateGuns(false);
    if (RotatePlatform) RotatePlatform->SetLocalRotation({});
    SetAnimator(false, true);
}
void Gun_RotatePlatform::HideBasket() {
    if (!ShowAnimator) return;
    _isBasket = false;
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
    if (!IsRunnedCheckTarget) {
        if (Game::currentGameScene == Game::Scenes::ArenaLobby) return;
        RunCheckTarget();
    }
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
    if (Game::currentGameScene == Game::Scenes::Garage || Game::currentGameScene == Game::Scenes::ArenaLobby) co_return;
    for (;;) {
        co_await Seconds(Radar_TimeToNextCheck);
        const Vec3 position = GetTransform().Position();
        const auto fighters = FilterWithoutActorTypes(FilterByValid(Fight::GetActors()), std::array{ActorType::Civil, ActorType::Wagon});
        IActor* nearest = Nearest(FilterByDist(FilterByTeams(fighters, TeamsUtility::GetOpponentTeams(_team)), position, Radar_Radius), position);
        Target = nearest;
        if (nearest) _distToCurrentTaget = Distance(nearest->Position(), position);
        Aim(nearest, _distToCurrentTaget);
    }
}

/// Out of its sight the guns keep the last distance: one that was near enough goes on shooting.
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
    if (RotatePlatform) Target ? TurnPlatform() : TurnPlatformBack();
    if (RotateBarrel) Target ? TurnBarrel() : TurnBarrelBack();
}

void Gun_RotatePlatform::TurnPlatform() {
    _rotateToNormal_tTime = 0;
    Vec3 aim = Target->Position();
    if (Rotate_PredictionTarget) {
        const Vec3 way = aim - std::exchange(_lastTargetPossition, aim);
        aim += way * (_distToCurrentTaget * Rotate_PredictionMultiplier);
    }
    const Vec3 forward = RotatePlatform->Forward(), from = GetTransform().Position() - aim;
    const float whichWay = forward.z * from.x - forward.x * from.z; // positive: the target is on the left
    if (std::abs(whichWay) <= RotateSpeed_Platform / 10) {
        if (std::abs(whichWay) > 0.00005f) Turn(*RotatePlatform, Vec3::Up(), -whichWay);
        return;
    }
    const float direction = whichWay > 0 ? -1.0f : 1.0f;
    const bool isFree =
        RotatePlatform_Sector >= 1 || (RotatePlatform_Sector > 0 && RotatePlatform->LocalRotation().y * direction < RotatePlatform_Sector);
    if (isFree) Turn(*RotatePlatform, Vec3::Up(), direction * RotateSpeed_Platform);
}

void Gun_RotatePlatform::TurnPlatformBack() {
    if (RotateToNormal_TimeToRotate == 0) return;
    _rotateToNormal_tTime += Time::Delta();
    if (_rotateToNormal_tTime <= RotateToNormal_TimeToRotate) return;
    Turn(*RotatePlatform, Vec3::Up(), (RotatePlatform->LocalEulerAngles().y >= 180 ? 1.0f : -1.0f) * RotateSpeed_Platform);
    if (RotatePlatform->LocalEulerAngles().y <= RotateSpeed_Platform) _rotateToNormal_tTime = 0;
}

void Gun_RotatePlatform::TurnBarrel() {
    const Vec3 aim = Target->Position() + Vec3{0, Target->CurrentActorType() == ActorType::Player ? 0.5f : 0.0f, 0};
    const Vec3 forward = RotateBarrel->Forward(), from = RotateBarrel_Point->Position() - aim;
    const float whichWay = forward.y * from.z - forward.z * from.y;
    if (std::abs(whichWay) <= RotateSpeed_Barrel / 10) {
        if (std::abs(whichWay) > 0.005f) Turn(*RotateBarrel, Vec3::Right(), -whichWay);
        return;
    }
    const float direction = from.z * whichWay < 0 ? -1.0f : 1.0f;
    if (RotateBarrel->LocalRotation().x * direction < RotateBarrel_Sector) Turn(*RotateBarrel, Vec3::Right(), direction * RotateSpeed_Barrel);
}

void Gun_RotatePlatform::TurnBarrelBack() {
    if (RotateToNormal_TimeToRotate == 0 || _rotateToNormal_tTime <= RotateToNormal_TimeToRotate || RotateBarrel->LocalRotation().x == 0) return;
    const float pitch = WrapAngle(RotateBarrel->LocalEulerAngles().x);
    if (std::abs(pitch) <= RotateSpeed_Barrel) RotateBarrel->SetLocalRotation({});
    else Turn(*RotateBarrel, Vec3::Right(), (pitch > 0 ? -1.0f : 1.0f) * RotateSpeed_Barrel);
}
