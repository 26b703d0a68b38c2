#include "game/weapons/gadgets/gadgets_system.h"

#include "engine/core/log.h"

COMPONENT(GadgetsEquipmentSystem)

Car_Gadget* GadgetsEquipmentSystem::CreateGadget(Transform& connector, Transform*, int id, int tier, IEquipmentable& equipmentable) {
    auto* row = dynamic_cast<Gadgets_Config::AbstractGadget*>(Gadgets_Config::Instance().GetEquipmentById(id));
    auto* gadget = row && tier >= 1 && tier <= row->GetMaxTier() ? Make<Car_Gadget>(connector, row->Path) : nullptr;
    if (!gadget) {
        Log::Error("There is no gadget {} of tier {}", id, tier);
        return nullptr;
    }
    gadget->Init(row->GetAbstractUpgradeByTier(tier), equipmentable);
    return gadget;
}
Car_Gadget* GadgetsEquipmentSystem::Create(const ConnectorClass& mount, int id, int tier) {
    return CreateGadget(*mount.Connector, ShieldConnector.Get(), id, tier, *_equipmentable);
}

void GadgetsEquipmentSystem::DestroyShield() {
    if (ShieldConnector) ShieldConnector->DestroyChildren();
}
