#pragma once

#include "engine/net/http.h"

#include <functional>
#include <optional>
#include <string>

/// The documents of the configuration server, by paths such as "/admin/project/getconfig/15/286/GameConstants.json".
namespace NetworkHelper {
std::shared_ptr<HttpRequest> Request(const std::string& path);
/// `done` gets the text, or none when it doesn't come within so many seconds of game time; 0: however long it takes.
void GetString(const std::string& path, float limit, std::function<void(std::optional<std::string>)> done);
}
