#include "engine/device/servers.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/net/io.h"

#include <chrono>
#include <future>
#include <memory>

using asio::ip::tcp;
using asio::ip::udp;
namespace fs = std::filesystem;

namespace Servers {
namespace {
constexpr size_t LongestRequest = 8192;
constexpr int MostGuests = 32;

/// Everything here belongs to the network's thread.
struct House {
    tcp::acceptor documents;
    udp::socket checks;
    int guests = 0;

    House(const asio::ip::address& address)
        : documents(Network::Io(), tcp::endpoint(address, DocumentPort)), checks(Network::Io(), udp::endpoint(address, CheckPort)) {}
};
std::weak_ptr<House> house; // kept by those who wait at its doors
Behaviour behaviour;

auto Awaited(asio::error_code& error) { return asio::redirect_error(asio::use_awaitable, error); }

asio::awaitable<void> Pause(float seconds) {
    asio::steady_timer timer(co_await asio::this_coro::executor, std::chrono::milliseconds(int(seconds * 1000)));
    co_await timer.async_wait(asio::use_awaitable);
}

std::string Reply(const std::string& status, const std::string& body) {
    return Format("HTTP/1.1 {}\r\nContent-Type: text/plain\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", status, body.size(), body);
}

std::string AnswerRequest(std::string_view head) {
    const std::string_view line = head.substr(0, head.find('\r'));
    if (!line.starts_with("GET /")) return Reply("405 Method Not Allowed", "");
    const std::string_view path = line.substr(5, line.find(' ', 5) - 5);
    if (path == "time") {
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        return Reply("200 OK", ToText(int64_t(std::chrono::duration<double>(now).count() + behaviour.clockAhead)));
    }
    fs::path file = behaviour.documents.empty() ? Files::Assets() / "remote" : behaviour.documents;
    for (size_t start = 0; start <= path.size();) {
        const size_t end = std::min(path.find('/', start), path.size());
        const std::string_view step = path.substr(start, end - start);
        if (!Files::IsPlainName(step)) return Reply("404 Not Found", "");
        file /= step;
        start = end + 1;
    }
    const auto text = Files::Read(file);
    if (!text) return Reply("404 Not Found", "");
    return Reply("200 OK", behaviour.breaksDocuments ? text->substr(0, text->size() / 2) : *text);
}

asio::awaitable<void> Serve(std::shared_ptr<tcp::socket> socket, std::shared_ptr<House> home) {
    std::string head;
    asio::error_code error;
    asio::steady_timer patience(co_await asio::this_coro::executor, std::chrono::seconds(5));
    patience.async_wait([socket](const asio::error_code& cancelled) {
        if (!cancelled) socket->close();
    });
    co_await asio::async_read_until(*socket, asio::dynamic_buffer(head, LongestRequest), "\r\n\r\n", Awaited(error));
    patience.cancel();
    if (!error) {
        co_await Pause(behaviour.delay);
        co_await asio::async_write(*socket, asio::buffer(AnswerRequest(head)), Awaited(error));
    }
    --home->guests;
}

asio::awaitable<void> ServeDocuments(std::shared_ptr<House> home) {
    for (;;) {
        asio::error_code error;
        tcp::socket socket = co_await home->documents.async_accept(Awaited(error));
        if (!home->documents.is_open()) co_return;
        if (error) co_await Pause(0.1f); // else a lasting one would keep the thread busy
        if (error || home->guests >= MostGuests) continue;
        ++home->guests;
        asio::co_spawn(Network::Io(), Serve(std::make_shared<tcp::socket>(std::move(socket)), home), asio::detached);
    }
}

asio::awaitable<void> AnswerChecks(std::shared_ptr<House> home) {
    while (home->checks.is_open()) {
        char text[64];
        udp::endpoint guest;
        asio::error_code error;
        const size_t size = co_await home->checks.async_receive_from(asio::buffer(text), guest, Awaited(error));
        if (error) co_await Pause(0.1f);
        if (error || behaviour.echoes == 0) continue;
        if (behaviour.echoes > 0) --behaviour.echoes;
        co_await home->checks.async_send_to(asio::buffer(text, size), guest, Awaited(error));
    }
}
}

bool Start(const std::string& address) {
    Stop();
    asio::error_code error;
    const auto place = asio::ip::make_address(address, error);
    if (error || !place.is_loopback()) {
        Log::Error("Servers of the game listen on this machine alone, not at \"{}\"", address);
        return false;
    }
    try {
        const auto home = std::make_shared<House>(place);
        asio::co_spawn(Network::Io(), ServeDocuments(home), asio::detached);
        asio::co_spawn(Network::Io(), AnswerChecks(home), asio::detached);
        house = home;
        return true;
    } catch (const std::exception& busy) {
        Log::Info("Somebody else answers at {}: {}", address, busy.what());
        return false;
    }
}

void Stop() {
    auto home = house.lock();
    if (!home) return;
    std::promise<void> closed;
    asio::post(Network::Io(), [home = std::move(home), &closed] {
        asio::error_code ignored;
        home->documents.close(ignored);
        home->checks.close(ignored);
        closed.set_value();
    });
    closed.get_future().wait();
}

void Behave(Behaviour next) {
    asio::post(Network::Io(), [next = std::move(next)] { behaviour = next; });
}
}
