#pragma once

#include "engine/net/http.h"

#include <functional>
#include <optional>
#include <string>

/// Fetches documents from the configuration server, by paths such as "/admin/project/getconfig/15/286/GameConstants.json".
namespace NetworkHelper {
std::shared_ptr<HttpRequest> Request(const std::string& path);
/// Passes the document's text to `done`, or nothing if the request fails or takes longer than `limit` seconds of game time. If `limit`
/// is 0, there is no limit.
void GetString(const std::string& path, float limit, std::function<void(std::optional<std::string>)> done);
}
