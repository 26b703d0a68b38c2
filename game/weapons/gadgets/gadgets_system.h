#pragma once

#include "game/contracts/items.h"
#include "game/weapons/car_gadget.h"

/// Mounts the car's gadgets.
class GadgetsEquipmentSystem : public AbstractMountsSystem {
public:
    /// A shield is worn at a place of its own. Null, and a log line, when there is no such gadget.
    static Car_Gadget* CreateGadget(Transform& connector, Transform* shieldConnector, int id, int tier, IEquipmentable& equipmentable);

    EquipmentType Type() const override { return EquipmentType::Gadget; }
    void Deactivate() { Activate(false); }
    void DestroyShield();
    float Shield(float damage) override;
    int Multiply(int quantity) const override;

    FIELDS_OF(AbstractMountsSystem, ShieldConnector)

protected:
    Car_Gadget* Create(const ConnectorClass& mount, int id, int tier) override;

private:
    Ref<Transform> ShieldConnector;
};
