#pragma once

#include "game/data/player_models.h"

/// An item that the player tries out for one run. Never saved.
namespace EquipmentLoan {
/// Whether the car has an unlocked slot for the item.
bool HasSlotFor(const IPlayerModel& model, const EquipmentData& item);
/// Lends the item for the next run.
void Take(const EquipmentData& item);
/// Call when the run starts: mounts the item in place of the one in its slot, and ends the loan.
void Mount(const IPlayerModel& model);
}
