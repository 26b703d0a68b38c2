#include "engine/device/server_config.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/net/codec.h"
#include "engine/store/json.h"

#include <filesystem>
#include <optional>

namespace fs = std::filesystem;

namespace {
std::optional<ServerConfig>& Known() {
    static std::optional<ServerConfig> known;
    return known;
}

std::string RandomName(size_t length) {
    std::string name;
    for (const char byte : Codec::RandomBytes(length)) name += "abcdefghijklmnopqrstuvwxyz234567"[uint8_t(byte) & 31];
    return name;
}
}

const ServerConfig& ServerConfig::Get() {
    std::optional<ServerConfig>& known = Known();
    if (known) return *known;
    ServerConfig& config = known.emplace();
    const auto file = Files::Config() / "services.json";
    const auto text = Files::Read(file);
    const auto mistakes = text ? Json::Read(*text, config) : std::vector<std::string>();
    for (const std::string& mistake : mistakes) Log::Error("{}: {}", file.string(), mistake);
    std::error_code error;
    const bool mayWrite = mistakes.empty() && (text || !fs::exists(file, error)); // keeps a broken file: it may hold encryption keys
    const bool isNew = config.projectKey.empty() || config.cloudKey.empty() || config.cloudVector.empty();
    if (config.projectKey.empty()) config.projectKey = RandomName(8);
    if (config.cloudKey.empty()) config.cloudKey = Codec::ToHex(Codec::RandomBytes(32));
    if (config.cloudVector.empty()) config.cloudVector = Codec::ToHex(Codec::RandomBytes(16));
    if (isNew && mayWrite) Files::Write(file, Json::Write(config, true) + "\n");
    if (config.timeServer.empty()) config.timeServer = Trim(Files::Read(Files::Assets() / "config" / "TimeServer.txt").value_or(""));
    return config;
}

void ServerConfig::Move(const std::string& address, int from, int to) {
    if (from == to) return;
    ServerConfig moved = Get();
    const std::string before = Format("http://{}:{}", address, from), now = Format("http://{}:{}", address, to);
    for (std::string* server : {&moved.documentServer, &moved.timeServer})
        if (server->starts_with(before)) server->replace(0, before.size(), now);
    if (moved.checkHost == address)
        for (int* port : {&moved.checkPort, &moved.cloudPort})
            if (*port == from) *port = to;
    Use(std::move(moved));
}
void ServerConfig::Use(ServerConfig config) { Known() = std::move(config); }
void ServerConfig::Forget() { Known().reset(); }
