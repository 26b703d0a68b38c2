#pragma once

#include "engine/net/io.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Network {
/// Accepts clients on a port of this computer and serves them on the network thread, until destroyed.
class Listener {
public:
    using Client = std::shared_ptr<asio::ip::tcp::socket>;

    /// Listens on the first free port, starting with `port`. Throws when there is none, or when `address` isn't a loopback address.
    Listener(const std::string& address, int port, std::function<asio::awaitable<void>(Client)> serve);
    ~Listener();
    int Port() const { return _port; }

private:
    struct Acceptor;
    int _port = 0;
    std::weak_ptr<Acceptor> _acceptor; // owned by the coroutine that accepts connections
};

/// Opens a socket on the first free port, starting with `port`.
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

/// Runs `work` on the network thread and waits for it.
void RunOnNetworkThread(const std::function<void()>& work);
asio::awaitable<void> Pause(float seconds);
/// For `co_await`: puts errors into `error` instead of throwing them.
inline auto CatchError(asio::error_code& error) { return asio::redirect_error(asio::use_awaitable, error); }
}
