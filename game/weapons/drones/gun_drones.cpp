#include "game/weapons/drones/gun_drones.h"

#include "engine/core/random.h"
#include "engine/scene/time.h"
#include "game/foundation/vector_helper.h"
#include "game/weapons/gun_controller.h"

COMPONENT(Dron_Gunner)
COMPONENT(Dron_MiniUFO)
COMPONENT(Dron_Swarm)

void Dron_Gunner::Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) {
    Dron::Init(upgrade, defaultDronePoint);
    _timeToNextCheck = upgrade.TimeReload;
    for (const auto& gun : Guns) {
        gun->Init(Team(), gun->BulletType, upgrade.TimeReload, upgrade.Damage, upgrade.ShootingRadius);
        gun->LineBullets = upgrade.bulletsLine;
        gun->BulletsNum = upgrade.bulletsNum;
        gun->weapon = weapon;
        gun->Activate(true);
    }
    Start(Watch());
}

Routine Dron_Gunner::Watch() {
    for (;;) {
        co_await Seconds(_timeToNextCheck);
        SetTarget(FindTarget());
    }
}
void Dron_Gunner::SetTarget(IActor* target) {
    Dron::SetTarget(target);
    const float distance = target ? Distance(Position(), target->Position()) : 0;
    for (const auto& gun : Guns) gun->SetTarget(target, distance);
}

void Dron_Gunner::OnStep() {
    FollowDronePoint();
    Aim(_rotateSpeed * Time::Step());
}
void Dron_Gunner::Aim(float degrees) { TurnTowards(RotationToTarget(Position()), degrees); }
Quat Dron_Gunner::RotationToTarget(Vec3 from) const {
    if (_target && _target->IsActive()) return Quat::Look(_target->Position() + _offset - from);
    return _defaultDronePoint ? _defaultDronePoint->Rotation() : Rotation();
}

void Dron_MiniUFO::Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) {
    ClampXZ = upgrade.ClampRotateXZ;
    Dron_Gunner::Init(upgrade, defaultDronePoint);
    _timeToNextCheck = 0.5f;
}

void Dron_Swarm::Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) {
    Dron_Gunner::Init(upgrade, defaultDronePoint);
    _timeToNextCheck = 0.5f;
    _offset = {0, 0.5f, 0};
    for (const auto& gun : Guns) gun->ShootingRate_Sec *= Random::Range(0.9f, 1.1f);
}
void Dron_Swarm::Aim(float degrees) {
    for (const auto& gun : Guns) {
        Transform& bee = gun->GetTransform();
        bee.SetRotation(VectorHelper::RotateTowards(bee.Rotation(), RotationToTarget(bee.Position()), degrees));
    }
}
