#pragma once

#include "game/contracts/items.h"
#include "game/weapons/car_gadget.h"

/// One half of the pair at the nose of a car. It acts on whoever its volume meets.
class AbstractRam : public Car_Gadget {
public:
    Weapon weapon; ///< what it is

    FIELDS_OF(Car_Gadget)
};

/// Mounts the car's ram: the first mount takes its left half, the second its right one.
class RamsEquipmentSystem : public AbstractMountsSystem {
public:
    EquipmentType Type() const override { return EquipmentType::Ram; }

    FIELDS_OF(AbstractMountsSystem)

protected:
    Car_Gadget* Create(const ConnectorClass& mount, int id, int tier) override;
};
