#include "game/weapons/gadgets/gadgets_system.h"

#include "engine/core/log.h"
#include "game/data/config/equipment_tables.h"
#include "game/weapons/gadgets/gadget_kinds.h"

COMPONENT(GadgetsEquipmentSystem)

Car_Gadget* GadgetsEquipmentSystem::Create(const ConnectorClass& mount, int id, int tier) {
    auto* row = dynamic_cast<Gadgets_Config::AbstractGadget*>(Gadgets_Config::Instance().GetEquipmentById(id));
    auto* gadget = row && tier >= 1 && tier <= row->GetMaxTier() ? Make<Car_Gadget>(*mount.Connector, row->Path) : nullptr;
    if (!gadget) {
        Log::Error("There is no gadget {} of tier {}", id, tier);
        return nullptr;
    }
    gadget->Init(row->GetAbstractUpgradeByTier(tier), *_equipmentable);
    if (auto* shield = dynamic_cast<Car_Powershield*>(gadget); shield && ShieldConnector) shield->SetConnector(*ShieldConnector);
    return gadget;
}

float GadgetsEquipmentSystem::AbsorbDamage(float damage) {
    for (const auto& mount : Mounts)
        if (auto* shield = dynamic_cast<Car_Powershield*>(mount.Gadget.Get())) damage = shield->SetDamageToShield(damage);
    return damage;
}
int GadgetsEquipmentSystem::Multiply(int quantity) const {
    for (const auto& mount : Mounts)
        if (const auto* more = dynamic_cast<const MultyplierResourcesGadget*>(mount.Gadget.Get())) quantity = more->Multiply(quantity);
    return quantity;
}

void GadgetsEquipmentSystem::DestroyShield() {
    if (ShieldConnector) ShieldConnector->DestroyChildren();
}
