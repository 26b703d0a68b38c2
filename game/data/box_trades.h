#pragma once

#include "game/data/progress/boxes.h"
#include "game/data/progress/trade.h"
#include "game/data/rewards.h"

/// What the player does with gift boxes and their slots, without a screen. Slots go by their saved id. A box goes into a slot with
/// `SlotBoxUnlocking::InsertBox`.
namespace BoxTrades {
using BoxType = Reward::BoxType;

/// Opens a closed slot for its price. Refused where only stars open it.
Trade::Result BuySlot(int slotId);

// Each ends the wait of a box, or cuts it short. Refused when no box waits there.
Trade::Result UnlockByKey(int slotId);
/// For a video that was watched: it counts for the box that lay there when it began.
Trade::Result SpeedUpByVideo(int slotId, int boxId);
Trade::Result UnlockByVIP(int slotId);

/// Opens the ready box of a slot. Everything in it is drawn and the player's before this returns; the box is gone, the slot is empty.
/// Gives what there is to show, in its order; nothing when no box is ready there.
std::vector<Reward> OpenBox(int slotId);
/// The same for a box that lies in no slot and isn't among the player's.
std::vector<Reward> OpenBox(BoxType type);
}
