#pragma once

#include "engine/core/event.h"
#include "game/data/goods.h"

/// Completes purchases. Code that sells something calls `EnrollmentItemToProgress`, then shows the rewards that it returns.
class Purchaser_v2 {
public:
    using Type = Contracts::Purchaser_v2::Type;

    /// Adds `Goods::RewardsOf(type)` to the saved game and returns it.
    static std::vector<Reward> EnrollmentItemToProgress(Type type);
    /// Raised after a product was added to the saved game, so that screens can update.
    static Event<Type>& onBought();

    /// Whether a product can be bought only once: cars, road blocks, and packs that complete a collection.
    static bool IsSoldOnce(Type type);
    /// Returns false when the product contains a car that the player already owns.
    static bool IsNeedOffer(Type type);

    // The functions below convert between a car and the product that contains only this car.
    static Type GetTypeSKU_byCarID(int carId);
    static int GetCarIdByTypeSKU(Type type); ///< -1 if the product isn't a single car
};
