#include "engine/device/services.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/servers.h"
#include "engine/net/packing.h"
#include "engine/store/json.h"

#include <optional>

namespace {
std::optional<Services>& Known() {
    static std::optional<Services> known;
    return known;
}

std::string RandomName(size_t length) {
    std::string name;
    for (const char byte : Packing::RandomBytes(length)) name += "abcdefghijklmnopqrstuvwxyz234567"[uint8_t(byte) & 31];
    return name;
}
}

const Services& Services::Get() {
    std::optional<Services>& known = Known();
    if (known) return *known;
    Services& services = known.emplace();
    const auto file = Files::Config() / "services.json";
    const auto text = Files::Read(file);
    if (text)
        for (const std::string& mistake : Json::Read(*text, services)) Log::Error("{}: {}", file.string(), mistake);
    const bool isNew = services.projectKey.empty() || services.cloudKey.empty() || services.cloudVector.empty();
    if (services.projectKey.empty()) services.projectKey = RandomName(8);
    if (services.cloudKey.empty()) services.cloudKey = Packing::ToHex(Packing::RandomBytes(32));
    if (services.cloudVector.empty()) services.cloudVector = Packing::ToHex(Packing::RandomBytes(16));
    if (isNew) Files::Write(file, Json::Write(services, true) + "\n");
    return services;
}

void Services::MoveTo(const std::string& address) {
    Services moved = Get();
    const Services here;
    if (moved.documentServer == here.documentServer) moved.documentServer = Format("http://{}:{}", address, Servers::DocumentPort);
    if (moved.timeServer.empty()) moved.timeServer = Format("http://{}:{}/time", address, Servers::DocumentPort);
    if (moved.checkHost == here.checkHost) moved.checkHost = address;
    Use(std::move(moved));
}
void Services::Use(Services services) { Known() = std::move(services); }
void Services::Forget() { Known().reset(); }
