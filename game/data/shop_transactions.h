#pragma once

#include "game/data/progress/transaction.h"

/// Purchases in the shop that the player pays for with rubies. `position` is the item's index among those on display. A purchase is
/// refused if the item has already been bought.
namespace ShopTransactions {
Transaction::Result BuyResource(int position);
Transaction::Result BuyCard(int position);
}
