#pragma once

#include "game/data/progress/boxes.h"
#include "game/data/progress/transaction.h"
#include "game/data/rewards.h"

/// Player actions on gift boxes and their slots, independent of any screen. `slotId` is the slot's saved id. To put a box into a slot,
/// call `SlotBoxUnlocking::InsertBox`.
namespace BoxTransactions {
using BoxType = Reward::BoxType;

/// Buys a locked slot. Refused for slots that only stars unlock.
Transaction::Result BuySlot(int slotId);

// The functions below unlock the box in a slot, or shorten its unlock time. They are refused when no box is being unlocked there.
Transaction::Result UnlockByKey(int slotId);
/// Call after a rewarded ad. `boxId` is the box that was in the slot when the ad started; refused if there is another one now.
Transaction::Result SpeedUpByVideo(int slotId, int boxId);
Transaction::Result UnlockByVIP(int slotId);

/// Opens the unlocked box in a slot: gives its rewards to the player, removes the box and empties the slot. Returns the rewards in
/// display order, or nothing when no unlocked box is there.
std::vector<Reward> OpenBox(int slotId);
/// Opens a new box of that type, which was neither in a slot nor in the player's inventory.
std::vector<Reward> OpenBox(BoxType type);
}
