#pragma once

#include "engine/core/event.h"
#include "game/contracts/users.h"

/// Lets the simulated users of the league play: each day from their hour on, until they have the kills that their kind makes in a
/// day. The time without the game is made up for.
namespace AutoSimulateKillsHandler {
bool IsRunned();
void Run();
void Stop();

extern Event<IUserData&> onAddedKills;
}
