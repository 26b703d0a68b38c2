#include "engine/net/listener.h"

#include <chrono>
#include <future>
#include <stdexcept>

using asio::ip::tcp;

namespace Network {
namespace {
constexpr int MostClients = 32;

asio::ip::address ThisMachine(const std::string& text) {
    const auto address = asio::ip::make_address(text);
    if (!address.is_loopback()) throw std::runtime_error(text + " leads out of this machine");
    return address;
}
}

struct Listener::Acceptor {
    tcp::acceptor socket;
    std::function<asio::awaitable<void>(Client)> serve;
    int clients = 0;

    static asio::awaitable<void> Serve(std::shared_ptr<Acceptor> acceptor, Client client) {
        ++acceptor->clients;
        try {
            co_await acceptor->serve(client);
        } catch (const std::exception&) { // the client disconnected
        }
        --acceptor->clients;
    }

    static asio::awaitable<void> Wait(std::shared_ptr<Acceptor> acceptor) {
        for (;;) {
            asio::error_code error;
            tcp::socket client = co_await acceptor->socket.async_accept(CatchError(error));
            if (!acceptor->socket.is_open()) co_return;
            if (error) co_await Pause(0.1f); // otherwise a persistent error would keep the thread busy
            else if (acceptor->clients < MostClients)
                asio::co_spawn(Io(), Serve(acceptor, std::make_shared<tcp::socket>(std::move(client))), asio::detached);
        }
    }
};

Listener::Listener(const std::string& address, int port, std::function<asio::awaitable<void>(Client)> serve) {
    const auto open = [loopback = ThisMachine(address)](uint16_t free) { return tcp::acceptor(Io(), tcp::endpoint(loopback, free)); };
    const auto acceptor = std::make_shared<Acceptor>(Acceptor{OpenFrom(port, open), std::move(serve)});
    _acceptor = acceptor;
    _port = acceptor->socket.local_endpoint().port();
    asio::co_spawn(Io(), Acceptor::Wait(acceptor), asio::detached);
}

Listener::~Listener() {
    if (const auto acceptor = _acceptor.lock()) RunOnNetworkThread([&] { acceptor->socket.close(); });
}

void RunOnNetworkThread(const std::function<void()>& work) {
    if (Io().stopped()) return work(); // shutdown: the network thread has ended
    std::promise<void> done;
    asio::post(Io(), [&] {
        work();
        done.set_value();
    });
    done.get_future().wait();
}

asio::awaitable<void> Pause(float seconds) {
    asio::steady_timer timer(co_await asio::this_coro::executor, std::chrono::milliseconds(int(seconds * 1000)));
    co_await timer.async_wait(asio::use_awaitable);
}
}
