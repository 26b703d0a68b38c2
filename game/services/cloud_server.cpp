#include "game/services/cloud_server.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/server_config.h"
#include "engine/net/codec.h"
#include "engine/net/listener.h"
#include "engine/store/json.h"
#include "game/services/server_query.h"

#include <algorithm>
#include <chrono>
#include <memory>

using namespace Tarvolo_Cloud_Save;

namespace CloudServer {
namespace {
constexpr int UsualPort = 9000;
constexpr size_t LongestRequest = 16 << 20;
constexpr int MostSaves = 100;

std::unique_ptr<Network::Listener> door;
Fault fault = Fault::None; // used only on the network thread, like the functions below

std::filesystem::path Folder() { return Files::Data() / "cloud_saves"; }

std::filesystem::path FileOf(const std::string& user, const std::string& project) {
    return Folder() / (Codec::ToHex(Codec::Digest(project + "\n" + user)) + ".json");
}

template<class T> bool ReadData(const ServerQuery& request, T& record) {
    std::string reason;
    return fault != Fault::ErrorReply && Json::ReadExternal(request.data.value_or(""), record, reason);
}

/// Returns false for the empty record that remains when a game has moved to another device.
bool HoldsGame(const std::filesystem::path& file) {
    UserCloudSave save;
    std::string reason;
    return Json::ReadExternal(Files::Read(file).value_or(""), save, reason) && save.userSaveJson;
}

bool Store(const UserCloudSave& save) {
    std::error_code error;
    std::filesystem::create_directories(Folder(), error);
    const auto file = FileOf(save.firebaseUser, save.projectId);
    const bool hasRoom = Files::Exists(file) || std::ranges::count_if(std::filesystem::directory_iterator(Folder()), HoldsGame) < MostSaves;
    return hasRoom && Files::Write(file, Json::Write(save));
}

ServerQuery Answer(const ServerQuery& request) {
    TarvoloCloudSaveRequest who;
    if (request.query == RequestKeys::GETCLOUDSAVE) {
        if (!ReadData(request, who)) return {RequestKeys::CLOUDSAVEERROR, {}};
        const auto save = Files::Read(FileOf(who.firebaseId, who.projectId));
        return save ? ServerQuery{RequestKeys::CLOUDSAVEISLOADED, save} : ServerQuery{RequestKeys::CLOUDSAVEISEMPTY, {}};
    }
    if (request.query == RequestKeys::CLOUDSAVEUSERUPDATE) {
        UserCloudSave save;
        const bool ok = ReadData(request, save) && Store(save);
        return {ok ? RequestKeys::CLOUDSAVEISUPDATED : RequestKeys::CLOUDSAVEUPDATEERROR, {}};
    }
    if (request.query == RequestKeys::CLOUDSAVEDELETESAVE) {
        std::error_code error;
        const bool ok = ReadData(request, who) && std::filesystem::remove(FileOf(who.firebaseId, who.projectId), error);
        return {ok ? RequestKeys::CLOUDSAVEDELETESAVECOMPLETE : RequestKeys::CLOUDSAVEDELETEERROR, {}};
    }
    if (request.query == RequestKeys::USERAUTORIZATION) {
        AutorizationPlayerRequest user;
        if (!ReadData(request, user)) return {RequestKeys::ERRORUSERCONNECT, {}};
        return {RequestKeys::USERAUTORIZATIONCOMPLETE, Json::Write(TarvoloUser{user.firebaseId, user.firebaseId, false})};
    }
    return {RequestKeys::USERCHANGESTATUSERROR, {}};
}

/// Reads a request. Requests don't state their length: one is complete when it can be decoded.
asio::awaitable<ServerQuery> Listen(asio::ip::tcp::socket& client) {
    std::string message;
    char piece[65536];
    while (message.size() < LongestRequest) {
        message.append(piece, co_await client.async_read_some(asio::buffer(piece), asio::use_awaitable));
        if (message.size() % 16 != 0 || client.available() > 0) continue;
        if (auto request = Unpack(message)) co_return std::move(*request);
    }
    throw std::runtime_error("the request is too long");
}

asio::awaitable<void> Serve(Network::Listener::Client client) {
    asio::steady_timer timeout(co_await asio::this_coro::executor, std::chrono::seconds(20));
    timeout.async_wait([client](const asio::error_code& canceled) {
        if (!canceled) client->close();
    });
    std::string reply = Pack(Answer(co_await Listen(*client)));
    timeout.cancel();
    if (fault == Fault::NoReply) co_return;
    if (fault == Fault::Garbage) reply = "HTTP/1.1 400 Bad Request\r\n\r\n";
    if (fault == Fault::SplitReply || fault == Fault::SlowReply) {
        co_await asio::async_write(*client, asio::buffer(reply.data(), reply.size() / 2), asio::use_awaitable);
        reply.erase(0, reply.size() / 2);
        co_await Network::Pause(fault == Fault::SplitReply ? 0.1f : 5.0f);
    }
    co_await asio::async_write(*client, asio::buffer(reply), asio::use_awaitable);
}
}

bool Start(const std::string& address) {
    Stop();
    ServerConfig::Get(); // loads the configuration before the network thread uses it
    try {
        door = std::make_unique<Network::Listener>(address, UsualPort, Serve);
        ServerConfig::Move(address, UsualPort, door->Port());
        return true;
    } catch (const std::exception& error) {
        Log::Info("The cloud server doesn't answer at {}: {}", address, error.what());
        return false;
    }
}

void Stop() { door.reset(); }
void Fail(Fault next) {
    Network::RunOnNetworkThread([next] { fault = next; });
}
}
