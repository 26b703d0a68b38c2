#pragma once

#include "game/data/config/shop.h"

#include <functional>

// Values that can be changed after release: documents of the configuration server, read at every start. What doesn't arrive or
// can't be read leaves the game's own tables in force.

/// Two documents on offers. The saved game keeps them for a start without a connection.
namespace ServersConfigs {
void UpdateRepeatOffers();
void UpdateSpecOfferEventUpgradeCar();
const RepeatOffersConfig::Data& RepeatOffers();
const SpecOfferEventUpgradeCarConfig::Data& SpecOfferEventUpgradeCar();
}

namespace GameContantServerConig {
/// `done` is called in any case, after `MaxTimeLoadServerConfig` seconds at the latest.
void LoadInfo(std::function<void()> done);
}

/// Badges and times of the shop's special offers.
namespace ServerConfigManager {
void TryLoadJSON_PremiumShopSpecOffers();
/// What has to happen for offers to come always follows the game's own table.
void UseLocalSpecOffersEventsConfig();
}

/// Where the game goes on when this one ends.
namespace LoadConfigMoveProgresToNewGame {
void Load();
}
