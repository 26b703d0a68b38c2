#pragma once

#include "game/data/progress/trade.h"

/// Purchases for rubies in the shop. `position` is the item's index among those on display. Refused when it has already been bought.
namespace ShopTrades {
Trade::Result BuyResource(int position);
Trade::Result BuyCard(int position);
}
