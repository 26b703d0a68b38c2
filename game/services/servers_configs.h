#pragma once

#include <functional>
#include <optional>
#include <string>

// Values that can be changed after release: documents of the configuration server, read at every start. If a document doesn't arrive
// or can't be read, the game's own tables apply. The `Take` functions get a document's text, or nothing.

/// Two documents about special offers. Stored in the saved game for starts without a connection.
namespace ServersConfigs {
void UpdateRepeatOffers();
void TakeRepeatOffers(const std::optional<std::string>& text);
void UpdateSpecOfferEventUpgradeCar();
void TakeSpecOfferEventUpgradeCar(const std::optional<std::string>& text);
}

namespace GameContantServerConig {
/// Always calls `done`, after `MaxTimeLoadServerConfig` seconds at the latest.
void LoadInfo(std::function<void()> done);
void TakeInfo(const std::optional<std::string>& text);
}

/// Loads the settings of the shop's special offers: how long they last, when they return, and their badges.
namespace ServerConfigManager {
void TryLoadJSON_PremiumShopSpecOffers();
void TakePremiumShopSpecOffers(const std::optional<std::string>& text);
/// Takes the conditions that trigger special offers from the game's own table. The server has no document for them.
void UseLocalSpecOffersEventsConfig();
}

/// Where players can continue when this game is discontinued: a date and a link.
namespace LoadConfigMoveProgresToNewGame {
void Load();
void Take(const std::optional<std::string>& text);
}
