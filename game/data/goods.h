#pragma once

#include "game/contracts/kinds.h"
#include "game/data/rewards.h"

/// What the shop's wares hold, as its tables say it. A ware at a discount holds what its usual kind holds.
namespace Goods {
using Sku = Contracts::Purchaser_v2::Type;

/// What one gets for it now, in the order in which it is listed: of some packs only the items that one lacks.
std::vector<Reward> Of(Sku type);
/// The same with what one has already. Empty for a kind that isn't sold.
std::vector<Reward> AllOf(Sku type);
/// The car that is in it; -1 when there is none.
int CarOf(Sku type);

/// The kind whose rows the tables have.
Sku UsualKind(Sku type);
/// All kinds that have a row.
std::vector<Sku> Sold();
}
