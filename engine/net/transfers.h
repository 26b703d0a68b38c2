#pragma once

/// HTTP transfers in progress; engine/net/network.cpp advances them in every frame.
namespace Http {
void* Transfers(); ///< curl's multi handle, shared by all transfers
/// Advances all transfers. Returns true while any of them is still running.
bool Advance();
}
