#include "game/services/server_query.h"

#include "engine/device/server_config.h"
#include "engine/net/codec.h"
#include "engine/store/json.h"

#include <stdexcept>

namespace Tarvolo_Cloud_Save {
namespace {
constexpr size_t LargestText = 8 << 20; // bytes; 20 times the size of a saved game. Not more, since parsing takes many times as much memory

struct Keys {
    std::string key = Codec::FromHex(ServerConfig::Get().cloudKey).value_or(""),
                vector = Codec::FromHex(ServerConfig::Get().cloudVector).value_or("");
};
}

std::string Pack(const ServerQuery& query) {
    const Keys keys;
    const auto message = Codec::Encrypt(Codec::Deflate(Codec::ToUtf16(Json::Write(query))), keys.key, keys.vector);
    if (!message) throw std::runtime_error("the keys to the cloud server are no keys");
    return *message;
}

std::optional<ServerQuery> Unpack(std::string_view message) {
    const Keys keys;
    const auto packed = Codec::Decrypt(message, keys.key, keys.vector);
    const auto text = packed ? Codec::Inflate(*packed, LargestText) : std::nullopt;
    ServerQuery query;
    std::string reason;
    if (!text || !Json::ReadExternal(Codec::FromUtf16(*text), query, reason)) return std::nullopt;
    return query;
}
}
