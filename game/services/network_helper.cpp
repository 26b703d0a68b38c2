#include "game/services/network_helper.h"

#include "engine/device/services.h"

namespace NetworkHelper {
std::shared_ptr<HttpRequest> Request(const std::string& path) {
    const std::string& server = Services::Get().documentServer;
    return Http::Get(server.empty() ? "" : server + path, {.headers = {"Content-Type: text"}});
}
}
