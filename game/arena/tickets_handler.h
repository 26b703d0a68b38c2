#pragma once

#include "engine/core/event.h"

/// Restores the arena's tickets one after another, also for the time when the game was closed.
namespace TicketsHandler {
bool IsRunned();
void Run();
void Stop();

extern Event<int> onAddTicket; ///< passes the number of tickets added
extern Event<> onMaxTicket;
}
