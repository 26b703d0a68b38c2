#include "game/weapons/rams/rams_system.h"

#include "engine/core/log.h"
#include "game/data/config/equipment_tables.h"

COMPONENT(RamsEquipmentSystem)
INTERFACE(AbstractRam)

Car_Gadget* RamsEquipmentSystem::Create(const ConnectorClass& mount, int id, int tier) {
    const auto* row = Gadgets_RamsConfig::Instance().GetRam_ID(id);
    const bool isKnown = row && tier >= 1 && tier <= row->GetMaxTier(), isRight = &mount != &Mounts.front();
    auto* ram = isKnown ? Make<AbstractRam>(*mount.Connector, isRight ? row->PathRight : row->PathLeft) : nullptr;
    if (!ram) {
        Log::Error("There is no ram {} of tier {}", id, tier);
        return nullptr;
    }
    ram->weapon = AsWeapon();
    ram->Init(row->GetAbstractUpgradeByTier(tier), *_equipmentable);
    return ram;
}
