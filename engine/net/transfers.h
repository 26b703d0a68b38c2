#pragma once

/// HTTP transfers in progress, for the frame that polls them.
namespace Http {
void* Transfers(); ///< curl's multi handle, shared by all transfers
/// Advances all transfers. True while any is open.
bool MoveOn();
}
