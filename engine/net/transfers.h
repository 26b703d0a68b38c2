#pragma once

/// The documents that are on their way, for the frame that moves them on.
namespace Http {
void* Transfers(); ///< curl's handle of them all
/// True while some are open.
bool MoveOn();
}
