#include "game/weapons/rams/rams_system.h"
#include "game/data/config/equipment_tables.h"

#include "engine/core/log.h"

COMPONENT(RamsEquipmentSystem)
INTERFACE(AbstractRam)

AbstractRam* RamsEquipmentSystem::CreateRam(Transform& connector, Teams team, int id, int tier, IEquipmentable& equipmentable, bool isRight) {
    const auto* row = Gadgets_RamsConfig::Instance().GetRam_ID(id);
    auto* ram = row && tier >= 1 && tier <= row->GetMaxTier() ? Make<AbstractRam>(connector, isRight ? row->PathRight : row->PathLeft) : nullptr;
    if (!ram) {
        Log::Error("There is no ram {} of tier {}", id, tier);
        return nullptr;
    }
    ram->SetTeam(team);
    ram->Init(row->GetAbstractUpgradeByTier(tier), equipmentable);
    return ram;
}
Car_Gadget* RamsEquipmentSystem::Create(const ConnectorClass& mount, int id, int tier) {
    return CreateRam(*mount.Connector, Team, id, tier, *_equipmentable, &mount != &Mounts.front());
}

void RamsEquipmentSystem::RamsReload() {
    for (const auto& mount : Mounts)
        if (auto* ram = dynamic_cast<AbstractRam*>(mount.Gadget.Get())) ram->ReloadFunc();
}
