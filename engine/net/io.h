#pragma once

// Otherwise asio's choice of allocator depends on the headers included before it: memory allocated in one source file may be freed
// differently in another.
#define ASIO_DISABLE_STD_ALIGNED_ALLOC
// Debian 12's asio doesn't detect that Clang supports coroutines.
#define ASIO_HAS_CO_AWAIT 1
#include <asio.hpp>

// GCC's warning is a false alarm: asio frees the memory of its coroutines the same way it allocates it.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

/// The network thread's io_context, for coroutines that use sockets. This header is slow to compile, so include it only where needed.
namespace Network {
asio::io_context& Io();
}
