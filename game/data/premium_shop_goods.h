#pragma once

#include "game/data/config/shop.h"

/// Decides what is on sale in the premium shop, and which special offers the player gets.
namespace PremiumShopGoods {
using Sku = Contracts::Purchaser_v2::Type;

/// Restocks the shop and renews its free gift when their time is up.
void TryReloadItems();
/// Whether the player has already taken the product, which makes it unavailable for a while. Most products come back when the shop is
/// restocked, the VIP status when it has ended. Taking any of the premium cards makes all of them unavailable.
bool IsTaken(Sku type);
/// Total stars needed to unlock a car, an item or the VIP status; 0 when the player has enough.
int StarsToOpen(Sku type);
void ReloadPremiumCardsItems_v2();
/// Whether any upgrade cards are on sale. There are none when every car is fully upgraded.
bool HasCards();

/// Special offers in the shop's order: first the permanent ones, then those that are running. A permanent offer that is also running
/// appears twice.
std::vector<PremiumShopConfig::SpecialOfferAndVisualData> GetSpecOffersInPremShopVisualized();
bool IsVisualized(Sku type);
/// Finds the running offer that ends first. Skips offers of which the player isn't reminded, such as the VIP status. Returns false
/// when there is none.
bool TryGetOfferToRemind(Sku& type);

// The functions below add special offers, each when its own condition is met.
void CheckSpecialOffers();
/// Offers keys to a player with many unopened boxes. Returns true if the offer was added.
bool CheckSpecialOffers_KeysPack();
/// Offers cards for the current car once the player has driven that car in a certain number of levels. Also calls
/// `CheckSpecialOffers`.
void CheckCountPlayLevelsEventCurrentCar();
/// Call after a lost level. Adds the special offers that the shop's table lists for the player's number of lost levels; after the
/// largest number in the table, the list repeats. Returns the items that the player may try out in a level.
std::vector<Sku> OfferAfterFail();

std::string GetLocalizedPackNameByType(Sku type);
}
