#pragma once

#include <asio.hpp>

/// What the network's thread works on, for those who write coroutines with sockets. Costly to include.
namespace Network {
asio::io_context& Io();
}
