#pragma once

#include "game/foundation/value_component.h"

/// Runs the leagues. After the player's first visit to the arena a league starts; its configuration says how many days it lasts. Once
/// its reward has been taken, the next one starts: a higher one if the player was among the top five.
namespace LeaguesManager {
bool IsRunned();
void Run();
void Stop();

/// Multiplier for the damage that the player takes in a match. Grows with each win, shrinks with each loss.
IReadOnlyValueComponent& DamageMultiply();

/// Throws when there is no such league.
void StartNewLeague(int leagueId);
void EndLeague();

extern Event<int> onStartedNewLeague; ///< passes the league's id
extern Event<> onEndedLeague;
}
