#pragma once

#include "engine/net/http.h"

#include <string>

/// The documents of the configuration server.
namespace NetworkHelper {
/// Asks for the document at a path such as "/admin/project/getconfig/15/286/GameConstants.json".
std::shared_ptr<HttpRequest> Request(const std::string& path);
}
