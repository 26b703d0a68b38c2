#pragma once

// Else asio takes its memory in one file from elsewhere than where another file gives it back to: it looks at what was included
// before it.
#define ASIO_DISABLE_STD_ALIGNED_ALLOC
// Debian 12's asio doesn't know by itself that Clang has coroutines, too.
#define ASIO_HAS_CO_AWAIT 1
#include <asio.hpp>

// The compiler doesn't see that asio's memory for coroutines goes back the way it came.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

/// What the network's thread works on, for those who write coroutines with sockets. Costly to include.
namespace Network {
asio::io_context& Io();
}
