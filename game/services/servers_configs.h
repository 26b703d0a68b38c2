#pragma once

#include <functional>
#include <optional>
#include <string>

// Values that can be changed after release: documents of the configuration server, read at every start. What doesn't arrive or
// can't be read leaves the game's own tables in force. Whoever takes a document gets its text, or none.

/// Two documents on offers. The saved game keeps them for a start without a connection.
namespace ServersConfigs {
void UpdateRepeatOffers();
void TakeRepeatOffers(const std::optional<std::string>& text);
void UpdateSpecOfferEventUpgradeCar();
void TakeSpecOfferEventUpgradeCar(const std::optional<std::string>& text);
}

namespace GameContantServerConig {
/// `done` is called in any case, after `MaxTimeLoadServerConfig` seconds at the latest.
void LoadInfo(std::function<void()> done);
void TakeInfo(const std::optional<std::string>& text);
}

/// Badges and times of the shop's special offers.
namespace ServerConfigManager {
void TryLoadJSON_PremiumShopSpecOffers();
void TakePremiumShopSpecOffers(const std::optional<std::string>& text);
/// What has to happen for offers to come always follows the game's own table.
void UseLocalSpecOffersEventsConfig();
}

/// Where the game goes on when this one ends.
namespace LoadConfigMoveProgresToNewGame {
void Load();
void Take(const std::optional<std::string>& text);
}
