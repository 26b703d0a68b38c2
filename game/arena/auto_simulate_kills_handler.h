#pragma once

#include "engine/core/event.h"
#include "game/contracts/users.h"

/// Simulates matches of the league's users: every day from their starting hour until they have their kills for the day. Catches up on
/// the time when the game was closed.
namespace AutoSimulateKillsHandler {
bool IsRunned();
void Run();
void Stop();

extern Event<IUserData&> onAddedKills;
}
