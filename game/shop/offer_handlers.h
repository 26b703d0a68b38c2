#pragma once

#include "game/data/config/shop.h"

/// Adds special offers to the shop in an endless series, each some time after the last one has ended. Runs from start-up on.
class RepeatOffersHandler {
public:
    /// Throws if already running.
    static void Run();
    static void Stop();
    static bool IsRunned();
    /// The series, as last received from the configuration server.
    static const RepeatOffersConfig::Data& Data();
};

/// Offers the card pack of a car when that car has been upgraded far enough.
class SpecOfferEventUpgradeCarHandler {
public:
    /// Subscribes to the upgrades of all current cars. Throws if already running.
    static void Run();
    static void Stop();
    static bool IsRunned();
    static void OnUpgradedCar(int carId);
};
