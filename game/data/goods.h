#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/rewards.h"

/// The contents of the shop's products, according to its tables. A discounted product contains the same as the regular one.
namespace Goods {
using Sku = Contracts::Purchaser_v2::Type;

/// Returns everything that the player would get with the product now, in display order. Some packs leave out items that the player
/// already has.
std::vector<Reward> RewardsOf(Sku type);
/// Like `RewardsOf`, but includes items that the player already has. Empty for a product that isn't sold.
std::vector<Reward> RewardsWithOwned(Sku type);
/// Id of the car in the product, or -1.
int CarOf(Sku type);

/// Returns the regular product for a discounted one, and any other product unchanged.
Sku RegularKind(Sku type);
/// All products in the shop's tables.
std::vector<Sku> ForSale();
}
