#pragma once

#include "engine/net/io.h"

#include <functional>
#include <memory>
#include <string>

namespace Network {
/// A port of this machine at which guests are served, on the network's thread, until this goes.
class Listener {
public:
    using Guest = std::shared_ptr<asio::ip::tcp::socket>;

    /// Throws when the address leads out of this machine or somebody else listens there.
    Listener(const std::string& address, int port, std::function<asio::awaitable<void>(Guest)> serve);
    ~Listener();

private:
    struct Door;
    std::weak_ptr<Door> _door; // kept by the coroutine that waits at it
};

/// Runs a piece of work on the network's thread and waits for it.
void Do(const std::function<void()>& work);
asio::awaitable<void> Pause(float seconds);
/// For `co_await`: errors go there and aren't thrown.
inline auto Awaited(asio::error_code& error) { return asio::redirect_error(asio::use_awaitable, error); }
}
