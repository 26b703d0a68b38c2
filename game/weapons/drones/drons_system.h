#pragma once

#include "game/contracts/items.h"
#include "game/foundation/position_wrappers.h"
#include "game/weapons/drones/dron.h"
#include "game/weapons/equipment_system.h"

/// Gives the car a drone for each that the player chose.
class DronsEquipmentSystem : public AbstractEquipmentSystem {
public:
    EquipmentType Type() const override { return EquipmentType::Drone; }
    /// One drone at each place of the car; those left over stay away.
    void Apply(const EquipmentSlots& dronsSlots, Teams team) override;
    void DestroyAllDrone();

    FIELDS_OF(AbstractEquipmentSystem, _dronPoints)

protected:
    void OnDestroyed() override { DestroyAllDrone(); }

private:
    std::vector<Ref<Transform>> _dronPoints;
    std::vector<std::unique_ptr<TransformWrapper>> _homes; // the drones refer to them
    std::vector<Ref<Dron>> listDrons;
};
