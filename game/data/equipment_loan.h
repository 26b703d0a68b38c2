#pragma once

#include "game/data/player_models.h"

/// An item that the player tries on his car for one run. Nothing of it is saved.
namespace EquipmentLoan {
/// Whether the car has an open place for it.
bool HasPlace(const IPlayerModel& model, const EquipmentData& item);
/// The next run has it.
void Take(const EquipmentData& item);
/// That run begins: mounts what was taken, in place of what lies there, and ends the loan.
void Mount(const IPlayerModel& model);
}
