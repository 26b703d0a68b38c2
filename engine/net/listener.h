#pragma once

#include "engine/net/io.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Network {
/// A port of this machine at which guests are served, on the network's thread, until this goes.
class Listener {
public:
    using Guest = std::shared_ptr<asio::ip::tcp::socket>;

    /// At the first free port from that one on. Throws when there is none, or the address leads out of this machine.
    Listener(const std::string& address, int port, std::function<asio::awaitable<void>(Guest)> serve);
    ~Listener();
    int Port() const { return _port; }

private:
    struct Door;
    int _port = 0;
    std::weak_ptr<Door> _door; // kept by the coroutine that waits at it
};

/// Opens a socket with the first port from that one on that nobody else has.
template<class Open> auto OpenFrom(int port, Open&& open) {
    constexpr int Tries = 50;
    for (const int last = port + Tries;; ++port) {
        try {
            return open(uint16_t(port));
        } catch (const asio::system_error& error) {
            if (error.code() != asio::error::address_in_use || port == last) throw;
        }
    }
}

/// Runs a piece of work on the network's thread and waits for it.
void Do(const std::function<void()>& work);
asio::awaitable<void> Pause(float seconds);
/// For `co_await`: errors go there and aren't thrown.
inline auto Awaited(asio::error_code& error) { return asio::redirect_error(asio::use_awaitable, error); }
}
