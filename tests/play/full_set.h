#pragma once

#include "game/contracts/items.h"
#include "game/data/equipment_slot.h"

#include <vector>

/// A car's worth of equipment, of every kind, that keeps a fight busy.
inline const std::vector<EquipmentData> FullSet = {{EquipmentType::Bomb, 3, 2},   {EquipmentType::Turret, 3, 2}, {EquipmentType::Turret, 6, 2},
                                                   {EquipmentType::Drone, 3, 2},  {EquipmentType::Drone, 1, 2},  {EquipmentType::Ram, 3, 2},
                                                   {EquipmentType::Gadget, 5, 2}, {EquipmentType::Gadget, 6, 2}};
