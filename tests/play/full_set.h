#pragma once

#include "game/contracts/items.h"
#include "game/data/config/equipment.h"

#include <vector>

/// A car's worth of equipment, of every kind, that keeps a fight busy.
inline const std::vector<EquipmentData> FullSet = {
    {AbstractEquipment::EquipmentType::Bomb, 3, 2},   {AbstractEquipment::EquipmentType::Turret, 3, 2},
    {AbstractEquipment::EquipmentType::Turret, 6, 2}, {AbstractEquipment::EquipmentType::Drone, 3, 2},
    {AbstractEquipment::EquipmentType::Drone, 1, 2},  {AbstractEquipment::EquipmentType::Ram, 3, 2},
    {AbstractEquipment::EquipmentType::Gadget, 5, 2}, {AbstractEquipment::EquipmentType::Gadget, 6, 2}};
