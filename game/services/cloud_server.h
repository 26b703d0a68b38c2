#pragma once

#include "engine/core/enums.h"

#include <string>

/// A cloud server built into the game, for this computer only. Stores one saved game per user and project in the user's data folder.
namespace CloudServer {
ENUM(Fault, None, SplitReply, SlowReply, Garbage, NoReply, ErrorReply)

/// Listens on a loopback address. If the usual port is taken, uses the next free one and changes `ServerConfig` accordingly. Returns
/// false on failure.
bool Start(const std::string& address = "127.0.0.1");
void Stop();
/// Simulates this fault from now on.
void Fail(Fault fault);
}
