#include "engine/net/listener.h"

#include <chrono>
#include <future>
#include <stdexcept>

using asio::ip::tcp;

namespace Network {
namespace {
constexpr int MostGuests = 32;

asio::ip::address ThisMachine(const std::string& text) {
    const auto address = asio::ip::make_address(text);
    if (!address.is_loopback()) throw std::runtime_error(text + " leads out of this machine");
    return address;
}
}

struct Listener::Door {
    tcp::acceptor acceptor;
    std::function<asio::awaitable<void>(Guest)> serve;
    int guests = 0;

    static asio::awaitable<void> Serve(std::shared_ptr<Door> door, Guest guest) {
        ++door->guests;
        try {
            co_await door->serve(guest);
        } catch (const std::exception&) { // the client disconnected
        }
        --door->guests;
    }

    static asio::awaitable<void> Wait(std::shared_ptr<Door> door) {
        for (;;) {
            asio::error_code error;
            tcp::socket guest = co_await door->acceptor.async_accept(Awaited(error));
            if (!door->acceptor.is_open()) co_return;
            if (error) co_await Pause(0.1f); // otherwise a persistent error would keep the thread busy
            else if (door->guests < MostGuests) asio::co_spawn(Io(), Serve(door, std::make_shared<tcp::socket>(std::move(guest))), asio::detached);
        }
    }
};

Listener::Listener(const std::string& address, int port, std::function<asio::awaitable<void>(Guest)> serve) {
    const auto open = [place = ThisMachine(address)](uint16_t free) { return tcp::acceptor(Io(), tcp::endpoint(place, free)); };
    const auto door = std::make_shared<Door>(Door{OpenFrom(port, open), std::move(serve)});
    _door = door;
    _port = door->acceptor.local_endpoint().port();
    asio::co_spawn(Io(), Door::Wait(door), asio::detached);
}

Listener::~Listener() {
    if (const auto door = _door.lock()) Do([&] { door->acceptor.close(); });
}

void Do(const std::function<void()>& work) {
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
