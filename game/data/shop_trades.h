#pragma once

#include "game/data/progress/trade.h"

/// What the player buys for rubies in the shop. `position` counts the places on the shelf. Refused once it was bought.
namespace ShopTrades {
Trade::Result BuyResource(int position);
Trade::Result BuyCard(int position);
}
