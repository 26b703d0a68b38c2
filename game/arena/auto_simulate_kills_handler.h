#pragma once

#include "engine/core/event.h"
#include "game/contracts/users.h"

/// Simulates matches of the league's users: each day, they play from a certain hour until they reach that day's number of kills.
/// Catches up on the time when the game was closed.
namespace AutoSimulateKillsHandler {
bool IsRunned();
void Run();
/// Simulates everybody's matches up to now. Otherwise, a league that was running while the computer slept would change only slowly.
void CatchUp();
void Stop();

extern Event<IUserData&> onAddedKills;
}
