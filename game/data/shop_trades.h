#pragma once

#include "game/data/progress/trade.h"

/// Purchases for rubies in the shop. `position` is the item's index among those on display. A purchase is refused if the item has
/// already been bought.
namespace ShopTrades {
Trade::Result BuyResource(int position);
Trade::Result BuyCard(int position);
}
