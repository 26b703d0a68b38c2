#pragma once

#include "game/data/config/library.h"
#include "game/data/progress/transaction.h"
#include "game/data/rewards.h"

/// One-time rewards for entries of the encyclopedia.
namespace LibraryTransactions {
using Kind = ConfigLibrary::Kind;

Reward RewardOf(Kind kind, int id);
/// Refused while the entry is locked, or when its reward has already been taken.
Transaction::Result TakeReward(Kind kind, int id);
}
