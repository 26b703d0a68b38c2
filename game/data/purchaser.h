#pragma once

#include "engine/core/event.h"
#include "game/data/config/shop.h"
#include "game/data/rewards.h"

/// What buying gives. Whoever sells something calls `EnrollmentItemToProgress` and then shows what was bought.
class Purchaser_v2 {
public:
    using Type = Contracts::Purchaser_v2::Type;

    /// Puts it into the saved game. Something that is sold at a discount gives what its usual kind gives.
    static void EnrollmentItemToProgress(Type type);
    static void AddBuyedResource(PremiumShopConfig::ResourcesTypes type, int quantity);

    // Raised when the saved game has it, for the screens that show it.
    static Event<Type>& onBuyed();
    static Event<int>& onUnlockedBlock(); ///< with the road block's id

    /// Only one is ever sold of these.
    static bool IsSoldOnce(Type type);
    /// False when it is sold once and gives a car that the player has.
    static bool IsNeedOffer(Type type);

    static Type GetTypeSKU_byCarID(int carId);
    static int GetCarIdByTypeSKU(Type type); ///< -1 for what is no car

private:
    static void GiveVIP();
    static void GiveItself(Type type);
    static void GiveExtras(const PremiumShopConfig::SpecOffer& offer);
};

namespace PurchaseHelper {
/// The car that comes with it, alone or in a pack; false and -1 when there is none.
bool TryGiveRewardCarId(Purchaser_v2::Type type, int& carId);
/// A car that is taken from the shelf, and the cards of its pack, which won't come any more.
std::vector<Reward> CarWithCards(int carId);
/// All that an offer would give now and one can see, to be listed and presented.
std::vector<Reward> ContentsOf(const PremiumShopConfig::SpecOffer& offer);
}
