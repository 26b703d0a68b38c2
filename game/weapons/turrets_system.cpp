#include "game/weapons/turrets_system.h"

COMPONENT(TurretsEquipmentSystem)

void TurretsEquipmentSystem::Apply(const EquipmentSlots& turretsSlots, Teams team) {
    AbstractEquipmentSystem::Apply(turretsSlots, team);
    if (!_topGunPlatform) return;
    _topGunPlatform->Init(team);
    _topGunPlatform->ReInit(turretsSlots, team);
    Refresh();
}
void TurretsEquipmentSystem::Refresh() {
    if (!_topGunPlatform) return;
    _topGunPlatform->StopCheckTarget();
    _topGunPlatform->Refresh();
    _topGunPlatform->ActivateGuns(true);
}
void TurretsEquipmentSystem::Activate(bool active) {
    if (active) Refresh();
    else if (_topGunPlatform) _topGunPlatform->ActivateGuns(false);
}
void TurretsEquipmentSystem::StatePossZero() {
    if (_topGunPlatform) _topGunPlatform->StatePossZero();
}
