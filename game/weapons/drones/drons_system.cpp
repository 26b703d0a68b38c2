#include "game/weapons/drones/drons_system.h"

COMPONENT(DronsEquipmentSystem)

void DronsEquipmentSystem::Apply(const EquipmentSlots& dronsSlots, Teams team) {
    AbstractEquipmentSystem::Apply(dronsSlots, team);
    DestroyAllDrone();
    _homes.clear();
    for (const auto& slot : IPlayerModel::FilterByBusy(dronsSlots)) {
        if (_homes.size() == _dronPoints.size()) break;
        _homes.push_back(std::make_unique<TransformWrapper>(*_dronPoints[_homes.size()]));
        Dron* dron = DronsFactory::Create(team, *_homes.back(), slot->EquipmentData.id, slot->EquipmentData.tier);
        if (!dron) continue;
        dron->onKill.Add(*this, [this](IActor& victim) { onKill(victim); });
        listDrons.push_back(dron);
    }
}
void DronsEquipmentSystem::DestroyAllDrone() {
    for (const auto& dron : listDrons)
        if (dron) dron->Object().Destroy();
    listDrons.clear();
}
