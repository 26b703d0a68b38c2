#pragma once

#include "game/foundation/value_component.h"

/// The calendar of the leagues. Once the player has seen the arena a league starts, runs for its days and ends; when its reward was
/// taken the next one starts: a higher one for those among the first five.
namespace LeaguesManager {
bool IsRunned();
void Run();
void Stop();

/// How much damage the player takes in a match: more after each won one, less after each lost one.
IReadOnlyValueComponent& DamageMultiply();

/// Throws when there is no such league.
void StartNewLeague(int leagueId);
void EndLeague();

extern Event<int> onStartedNewLeague; ///< with its id
extern Event<> onEndedLeague;
}
