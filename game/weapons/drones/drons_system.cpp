#include "game/weapons/drones/drons_system.h"

#include "game/data/player_models.h"
#include "game/weapons/drones/dron_polymorph.h"

COMPONENT(DronsEquipmentSystem)

void DronsEquipmentSystem::Apply(const EquipmentSlots& dronsSlots, Teams team) {
    AbstractEquipmentSystem::Apply(dronsSlots, team);
    DestroyAllDrone();
    _homes.clear();
    const EquipmentSlots busy = IPlayerModel::FilterByBusy(dronsSlots);
    for (const auto& slot : busy) {
        if (_homes.size() == _dronPoints.size()) break;
        _homes.push_back(std::make_unique<TransformWrapper>(*_dronPoints[_homes.size()]));
        const EquipmentData& item = slot->EquipmentData;
        Dron* dron = DronsFactory::Create(team, AsWeapon(), *_homes.back(), item.id, item.tier);
        if (!dron) continue;
        listDrons.push_back(dron);
        auto* polymorph = dynamic_cast<Dron_Polymorph*>(dron);
        const auto original = std::ranges::find_if(busy, [&](const auto& each) { return each->EquipmentData.id != item.id; });
        if (!polymorph || original == busy.end()) continue;
        polymorph->onTransformed.Add(*this, [this](Dron& copy) { listDrons.push_back(&copy); });
        polymorph->TransformDrone((*original)->EquipmentData);
    }
}
void DronsEquipmentSystem::DestroyAllDrone() {
    for (const auto& dron : listDrons)
        if (dron) dron->Object().Destroy();
    listDrons.clear();
}
void DronsEquipmentSystem::Show(bool shown) {
    if (shown) return Apply(_slots, Team);
    for (const auto& dron : listDrons)
        if (dron) dron->Leave();
    listDrons.clear();
}
