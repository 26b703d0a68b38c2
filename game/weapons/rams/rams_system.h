#pragma once

#include "game/contracts/items.h"
#include "game/weapons/car_gadget.h"

/// The left or right half of the ram at a car's nose. Acts on whatever enters its trigger volume.
class AbstractRam : public Car_Gadget {
public:
    Weapon weapon; ///< credited with the damage

    FIELDS_OF(Car_Gadget)
};

/// Mounts the car's ram: the first mount gets its left half, the second its right one.
class RamsEquipmentSystem : public AbstractMountsSystem {
public:
    EquipmentType Type() const override { return EquipmentType::Ram; }

    FIELDS_OF(AbstractMountsSystem)

protected:
    Car_Gadget* Create(const ConnectorClass& mount, int id, int tier) override;
};
