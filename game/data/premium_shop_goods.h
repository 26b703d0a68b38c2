#pragma once

#include "game/data/config/shop.h"

/// What lies on the shelves of the premium shop.
namespace PremiumShopGoods {
using Sku = Contracts::Purchaser_v2::Type;

/// Puts new goods there when the old ones have lain long enough, and another free item when it is time.
void TryReloadItems();
/// Gifts are there once, until new goods come; of the cards one stands for all. Offers have their own hours instead, and the VIP
/// status is there again when it has ended.
bool IsTaken(Sku type);
/// How many stars a car, an item or the VIP status still stays closed for; 0 when it is open.
int StarsToOpen(Sku type);
void ReloadPremiumCardsItems_v2();
/// None are sold when every car is as good as it gets.
bool HasCards();

/// The special offers as the shop lists them: those that are always there, then those that run. One may be there twice.
std::vector<PremiumShopConfig::SpecialOfferAndVisualData> GetSpecOffersInPremShopVisualized();
bool IsVisualized(Sku type);
/// The running offer that ends first, of those worth reminding of.
bool TryGetOfferToRemind(Sku& type);

// What brings offers when the player comes to the map
void CheckSpecialOffers();
/// The keys, for whom many boxes wait. True when they are offered from now on.
bool CheckSpecialOffers_KeysPack();
/// Also checks the special offers.
void CheckCountPlayLevelsEventCurrentCar();
/// After so many lost levels there is an offer; the count begins anew after the largest. Gives those that may be tried in a level.
std::vector<Sku> OfferAfterFail();

std::string GetLocalizedPackNameByType(Sku type);
}
