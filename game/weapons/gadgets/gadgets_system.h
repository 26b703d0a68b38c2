#pragma once

#include "game/contracts/items.h"
#include "game/weapons/car_gadget.h"

class GadgetsEquipmentSystem : public AbstractMountsSystem {
public:
    EquipmentType Type() const override { return EquipmentType::Gadget; }
    void DestroyShield();
    float AbsorbDamage(float damage) override;
    int Multiply(int quantity) const override;

    FIELDS_OF(AbstractMountsSystem, ShieldConnector)

protected:
    Car_Gadget* Create(const ConnectorClass& mount, int id, int tier) override;

private:
    Ref<Transform> ShieldConnector; // where shields are attached
};
