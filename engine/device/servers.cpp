#include "engine/device/servers.h"

#include "engine/core/date_time.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/server_config.h"
#include "engine/net/listener.h"

#include <chrono>
#include <memory>
#include <optional>

using asio::ip::udp;
namespace fs = std::filesystem;

namespace Servers {
namespace {
constexpr size_t LongestRequest = 8192;

std::string listenAddress;
std::unique_ptr<Network::Listener> documents;
std::weak_ptr<udp::socket> checks; // socket for connection checks, owned by the coroutine that answers them
Options options;                   // only used on the network thread

/// Builds an HTTP response. Its content type comes from the extension of `file`.
std::string Reply(const std::string& status, const std::string& body, const fs::path& file = {}) {
    const fs::path ending = file.extension();
    const char* type = ending == ".html" ? "text/html; charset=utf-8" : ending == ".css" ? "text/css" : "text/plain";
    return Format("HTTP/1.1 {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", status, type, body.size(), body);
}

/// Finds a requested document; pages are requested without `.html`. The client's text is only compared with existing names, and never
/// becomes a path.
std::optional<fs::path> Find(const fs::path& folder, std::string_view name) {
    std::error_code error;
    for (fs::recursive_directory_iterator each(folder, error), end; !error && each != end; each.increment(error)) {
        fs::path known = each->path().lexically_relative(folder);
        if (known.native() == name || (known.extension() == ".html" && known.replace_extension().native() == name)) return each->path();
    }
    return std::nullopt;
}

asio::awaitable<void> ServeDocument(Network::Listener::Client client) {
    std::string head;
    asio::steady_timer timeout(co_await asio::this_coro::executor, std::chrono::seconds(5));
    timeout.async_wait([client](const asio::error_code& canceled) {
        if (!canceled) client->close();
    });
    co_await asio::async_read_until(*client, asio::dynamic_buffer(head, LongestRequest), "\r\n\r\n", asio::use_awaitable);
    timeout.cancel();
    co_await Network::Pause(options.delay);
    co_await asio::async_write(*client, asio::buffer(RespondTo(head)), asio::use_awaitable);
}

asio::awaitable<void> AnswerChecks(std::shared_ptr<udp::socket> socket) {
    while (socket->is_open()) {
        char text[64];
        udp::endpoint client;
        asio::error_code error;
        const size_t size = co_await socket->async_receive_from(asio::buffer(text), client, Network::CatchError(error));
        if (error) co_await Network::Pause(0.1f);
        if (error || options.echoes == 0) continue;
        if (options.echoes > 0) --options.echoes;
        co_await socket->async_send_to(asio::buffer(text, size), client, Network::CatchError(error));
    }
}
}

std::string RespondTo(std::string_view head) {
    const std::string_view line = head.substr(0, head.find('\r'));
    if (!line.starts_with("GET /")) return Reply("405 Method Not Allowed", "");
    const std::string_view path = line.substr(5, line.find(' ', 5) - 5);
    if (path == "time") return Reply("200 OK", ToText(int64_t((DateTime::UtcNow() - DateTime::FromUnixSeconds(0)).TotalSeconds())));
    const fs::path folder = options.documents.empty() ? Files::Assets() / "remote" : options.documents;
    const auto file = Find(folder, path);
    if (const auto text = file ? Files::Read(*file) : std::nullopt)
        return Reply("200 OK", options.breaksDocuments ? text->substr(0, text->size() / 2) : *text, *file);
    const fs::path missing = folder / "missing.html";
    return Reply("404 Not Found", Files::Read(missing).value_or(""), missing);
}

bool Start(const std::string& address) {
    Stop();
    listenAddress = address;
    try {
        documents = std::make_unique<Network::Listener>(address, DocumentPort, ServeDocument);
        const auto open = [&](uint16_t port) { return udp::socket(Network::Io(), udp::endpoint(asio::ip::make_address(address), port)); };
        const auto socket = std::make_shared<udp::socket>(Network::OpenFrom(CheckPort, open));
        asio::co_spawn(Network::Io(), AnswerChecks(socket), asio::detached);
        checks = socket;
        ServerConfig::Move(address, DocumentPort, documents->Port());
        ServerConfig::Move(address, CheckPort, socket->local_endpoint().port());
        return true;
    } catch (const std::exception& error) {
        Log::Info("The game's servers don't answer at {}: {}", address, error.what());
        Stop();
        return false;
    }
}

void Stop() {
    documents.reset();
    if (const auto socket = checks.lock()) Network::RunOnNetworkThread([&] { socket->close(); });
}

std::string Site() {
    if (!documents) Start();
    return Format("http://{}:{}", listenAddress, documents ? documents->Port() : DocumentPort);
}

void Configure(Options next) {
    Network::RunOnNetworkThread([&] { options = std::move(next); });
}
}
