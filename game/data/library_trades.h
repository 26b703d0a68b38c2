#pragma once

#include "game/data/config/library.h"
#include "game/data/progress/trade.h"
#include "game/data/rewards.h"

/// The encyclopaedia pays for each of its entries once.
namespace LibraryTrades {
using Kind = ConfigLibrary::Kind;

Reward RewardOf(Kind kind, int id);
/// Refused while the entry is closed, and once it was paid.
Trade::Result TakeReward(Kind kind, int id);
}
