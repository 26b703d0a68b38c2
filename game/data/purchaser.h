#pragma once

#include "engine/core/event.h"
#include "game/data/goods.h"

/// The way over the counter. Whoever sells something calls `EnrollmentItemToProgress` and then shows what it gave.
class Purchaser_v2 {
public:
    using Type = Contracts::Purchaser_v2::Type;

    /// Puts `Goods::Of` it into the saved game, and tells what that was.
    static std::vector<Reward> EnrollmentItemToProgress(Type type);
    /// Raised when the saved game has it, for the screens that show it.
    static Event<Type>& onBought();

    /// Only one is ever sold of these: cars, roads, and packs that only complete a collection.
    static bool IsSoldOnce(Type type);
    /// False when it gives a car that the player has.
    static bool IsNeedOffer(Type type);

    // A car as it stands on the shelf, without a pack
    static Type GetTypeSKU_byCarID(int carId);
    static int GetCarIdByTypeSKU(Type type); ///< -1 for what is no car
};
