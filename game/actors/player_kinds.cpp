#include "game/actors/player_kinds.h"

#include "game/contracts/items.h"
#include "game/weapons/gun_rotate_platform.h"

COMPONENT(Car_Player_Tankominator)
COMPONENT(CarPlayerLocomachine)

void Car_Player_Tankominator::TryInitsGuns() {
    Car_Player::TryInitsGuns();
    if (!ConstructGunPlatform) return;
    for (const auto& mount : ConstructGunPlatform->Guns) {
        if (!mount.Gun) continue;
        mount.Gun->BulletFromCar = this;
        mount.Gun->weapon = {this, EquipmentType::Turret};
    }
    ConstructGunPlatform->ActivateGuns(true);
    ConstructGunPlatform->Refresh();
}
void Car_Player_Tankominator::Revive() {
    Car_Player::Revive();
    if (ConstructGunPlatform) ConstructGunPlatform->ActivateGuns(true);
}

void CarPlayerLocomachine::Init() {
    Car_Player::Init();
    if (!_autoSpawnerBomb) return;
    _autoSpawnerBomb->Init(*this);
    _autoSpawnerBomb->Run();
}
void CarPlayerLocomachine::KillCompletely() {
    Car_Player::KillCompletely();
    if (_autoSpawnerBomb) _autoSpawnerBomb->Stop();
}
void CarPlayerLocomachine::Revive() {
    Car_Player::Revive();
    if (_autoSpawnerBomb) _autoSpawnerBomb->Run();
}
