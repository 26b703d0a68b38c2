#include "game/services/network_helper.h"

#include "engine/core/log.h"
#include "engine/device/server_config.h"
#include "engine/scene/routine.h"
#include "engine/scene/time.h"

namespace NetworkHelper {
namespace {
Routine Wait(std::string path, float limit, std::function<void(std::optional<std::string>)> done) {
    const auto request = Request(path);
    for (float elapsed = 0; !request->IsDone() && (limit <= 0 || elapsed < limit); elapsed += Time::Delta()) co_await NextFrame();
    if (request->IsOk()) {
        done(request->Body());
        co_return;
    }
    Log::Info("{}: {}", path, request->IsDone() ? request->Error() : "no answer in time");
    done(std::nullopt);
}
}

std::shared_ptr<HttpRequest> Request(const std::string& path) {
    const std::string& server = ServerConfig::Get().documentServer;
    return Http::Get(server.empty() ? "" : server + path, {.headers = {"Content-Type: text"}});
}

void GetString(const std::string& path, float limit, std::function<void(std::optional<std::string>)> done) {
    Routines::Start(nullptr, Wait(path, limit, std::move(done)));
}
}
