#include "game/weapons/gun_controller.h"

#include "engine/sound/sound.h"
#include "game/contracts/fight.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/foundation/pool_v2.h"
#include "game/weapons/bullet.h"
#include "game/weapons/equipment_art.h"

COMPONENT(Gun_Controller)

void Gun_Controller::Init(Teams team) {
    _team = team;
    if (!weapon.owner) weapon.owner = GetInParents<IActor>(); // the gun is built into an enemy's car
}
void Gun_Controller::Init(Teams team, Pool::BulletType bulletType, float shootRate, float damage, float shootingRadius,
                          std::function<void(Vec3)> onBulletEnd) {
    Init(team);
    BulletType = bulletType;
    ShootingRate_Sec = shootRate;
    Damage = damage;
    ShootingRadius = shootingRadius;
    _onBulletEnd = std::move(onBulletEnd);
}

void Gun_Controller::OnEnabled() {
    if (ShootAnimator) ShootAnimator->SetKeepsState(true);
}
/// Forgets the target, which may be far away when the pooled car is used again.
void Gun_Controller::OnDisabled() {
    _activate = false;
    _target = nullptr;
}
void Gun_Controller::Activate(bool activate) {
    _activate = activate;
    _shoot_Corutine.Stop();
    if (activate && Object().IsActive()) _shoot_Corutine = Start(Work());
}
void Gun_Controller::SetTarget(IActor* target, float dist) {
    _target = target;
    _distToTarget = dist;
}

bool Gun_Controller::IsReady() const { return _activate && Fight::IsGamePlay() && EntitiesEnurableHandler::IsValid(_target); }

Routine Gun_Controller::Work() {
    co_await Seconds(0.25f);
    for (;;) {
        if (!_target || _distToTarget > ShootingRadius) {
            co_await NextFrame();
            continue;
        }
        if (IsReady()) {
            onAim();
            if (OnceAnimShoot && ShootAnimator) ShootAnimator->SetTrigger("is_ATTACK");
            if (freezTimeBeforeShoot > 0) co_await Seconds(freezTimeBeforeShoot);
            for (int i = 0; i < std::max(1, LineBullets); ++i) {
                Shoot();
                if (LineBullets != 0) co_await Seconds(TimeInLineToNext);
            }
            if (ReloadAnimation_Sec > 0) Start(ShowReload());
        }
        co_await NextFrame();
        co_await Seconds(ShootingRate_Sec - freezTimeBeforeShoot);
    }
}

Routine Gun_Controller::ShowReload() {
    co_await Seconds(ShootingRate_Sec - ReloadAnimation_Sec);
    if (!_activate) co_return; // the gun was turned off after its last shot
    if (!soundReload.empty()) Sound::PlayOnce(soundReload, Muzzle().Position());
    if (ShootAnimator) ShootAnimator->SetTrigger("is_RELOAD");
}

void Gun_Controller::Shoot() {
    if (!OnceAnimShoot && ShootAnimator) ShootAnimator->SetTrigger("is_ATTACK");
    if (auto* art = Get<EquipmentArt>()) art->Kick();
    if (!referenceSound.empty()) Sound::PlayOnce(referenceSound, Muzzle().Position());
    for (int i = 0; i < BulletsNum; ++i) {
        const float fan = float((i % 2 ? 1 : -1) * BulletsRotate * ((i + 1) / 2)); // 0, r, -r, 2r, -2r, ...
        auto* bullet = PoolV2::Spawn<Bullet>(BulletType, {Muzzle().Position(), Muzzle().Rotation() * Quat::Euler(0, fan, 0)});
        if (!bullet) return;
        bullet->Init(_team, _target.Get(), Damage, weapon, _onBulletEnd);
        bullet->BulletFromCar = BulletFromCar;
    }
}
