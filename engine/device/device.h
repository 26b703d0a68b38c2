#pragma once

#include "engine/device/stand_ins.h"

#include <string>
#include <vector>

/// Services of the operating system: browser, clipboard, messages, store reviews.
namespace Device {
/// Version of the game, as the store shows it.
const std::string& Version();
Reachability GetReachability();
/// Opens a page in the browser; anything but a web address is refused. An address that starts with a slash is one of the game's own
/// pages, in `assets/remote`.
void OpenPage(const std::string& address);
/// Returns the addresses opened since the last call, for tests.
std::vector<std::string> TakeOpenedPages();
void SetClipboard(const std::string& text);
std::string Clipboard();
/// Shows one line of text over everything else for a few seconds.
void ShowMessage(const std::string& text);
/// Hides a message early; does nothing if `text` isn't shown.
void HideMessage(const std::string& text);

/// Asking for a review takes both calls: the first prepares the platform's dialog, the second opens it. `done` is called with an error
/// message, or with an empty string on success.
void RequestReview(std::function<void(const std::string& error)> done);
void LaunchReview(std::function<void(const std::string& error)> done);
}
