#pragma once

#include "engine/core/event.h"

/// Gives the arena's tickets back, one after the other, also for the time when the game was closed.
namespace TicketsHandler {
bool IsRunned();
void Run();
void Stop();

extern Event<int> onAddTicket; ///< with how many came
extern Event<> onMaxTicket;
}
