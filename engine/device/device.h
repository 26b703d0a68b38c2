#pragma once

#include "engine/device/stand_ins.h"

#include <string>
#include <vector>

/// The phone itself.
namespace Device {
/// Of the program, as the store shows it.
const std::string& Version();
Reachability GetReachability();
/// In the browser; what is no web address is refused. One that begins with a slash is a page of the game's own, in `assets/remote`.
void OpenPage(const std::string& address);
/// What was opened since the last call, for tests.
std::vector<std::string> TakeOpenedPages();
void SetClipboard(const std::string& text);
std::string Clipboard();
/// One line, shown over everything for a few seconds.
void ShowMessage(const std::string& text);

/// The platform's question whether the player likes the game. `done` gets what went wrong, or an empty text.
void RequestReview(std::function<void(const std::string& error)> done);
void LaunchReview(std::function<void(const std::string& error)> done);
}
