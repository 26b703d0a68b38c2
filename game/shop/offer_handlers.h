#pragma once

#include "game/data/config/shop.h"

/// Brings an endless row of special offers into the shop, each a while after the one before has left it. Start-up runs it.
class RepeatOffersHandler {
public:
    /// Throws when it runs already.
    static void Run();
    static void Stop();
    static bool IsRunned();
    /// The row, as the configuration server sent it last.
    static const RepeatOffersConfig::Data& Data();
};

/// Offers the card pack of a car when that car has been upgraded far enough.
class SpecOfferEventUpgradeCarHandler {
public:
    /// Watches the cars that are there now. Throws when it runs already.
    static void Run();
    static void Stop();
    static bool IsRunned();
    static void OnUpgradedCar(int carId);
};
