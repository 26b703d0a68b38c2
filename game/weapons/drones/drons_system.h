#pragma once

#include "game/contracts/items.h"
#include "game/foundation/position_wrappers.h"
#include "game/weapons/drones/dron.h"
#include "game/weapons/equipment_system.h"

/// Creates the drones that the player chose for the car.
class DronsEquipmentSystem : public AbstractEquipmentSystem {
public:
    EquipmentType Type() const override { return EquipmentType::Drone; }
    /// Creates one drone for each drone point of the car, and ignores the remaining slots.
    void Apply(const EquipmentSlots& dronsSlots, Teams team) override;
    void DestroyAllDrone();
    /// The drones vanish when their car is wrecked, and return when it's revived.
    void Show(bool shown);

    FIELDS_OF(AbstractEquipmentSystem, _dronPoints)

protected:
    void OnDestroyed() override { DestroyAllDrone(); }

private:
    std::vector<Ref<Transform>> _dronPoints;
    std::vector<std::unique_ptr<TransformWrapper>> _homes; // kept here, since the drones refer to them
    std::vector<Ref<Dron>> listDrons;
};
