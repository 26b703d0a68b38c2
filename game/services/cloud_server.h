#pragma once

#include "engine/core/enums.h"

#include <string>

/// A cloud server for this machine alone, inside the game. Keeps one save for each user and project in the user's folder.
namespace CloudServer {
ENUM(Fault, None, SplitReply, SlowReply, Garbage, NoReply, ErrorReply)

/// As `Servers::Start`.
bool Start(const std::string& address = "127.0.0.1");
void Stop();
/// How it fails from now on.
void Fail(Fault fault);
}
