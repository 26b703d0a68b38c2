#pragma once

#include "engine/net/http.h"

#include <functional>
#include <optional>
#include <string>

/// Fetches documents from the configuration server, by paths such as "/admin/project/getconfig/15/286/GameConstants.json".
namespace NetworkHelper {
std::shared_ptr<HttpRequest> Request(const std::string& path);
/// Passes the text to `done`, or nothing if it fails or takes longer than `limit` seconds of game time. 0: no limit.
void GetString(const std::string& path, float limit, std::function<void(std::optional<std::string>)> done);
}
