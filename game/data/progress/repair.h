#pragma once

#include "game/data/progress/progress.h"

#include <set>

// Repairs saved games that come from another device, were edited by hand, or were written while the clock was wrong.

/// Moves timers that start in the future back to the present, and all dates that depend on them. Such dates were saved while the clock
/// was ahead, and might make the player wait for years. Call at start-up and whenever the clock has been changed.
void FixFutureDates();
/// Clamps all numbers in the saved game. Other code uses them for indices, sizes and sums without a check.
void ClampValues();
/// Whether a newer version of the game has added cars, items or boxes that this one doesn't know. They are set aside until a version
/// that knows them runs.
bool HasUnknownContent();
/// Replaces the records that were set aside for a newer version with those in `sections.newerThings`.
void StashUnknown(const Progress::Sections& sections);

/// Removes records with unknown ids, and all but the first record of each id. With a missing table every id would be unknown, so
/// start-up checks the tables first.
template<class T, class IdOf, class IsKnown> void KeepKnown(std::vector<std::shared_ptr<T>>& records, IdOf&& idOf, IsKnown&& isKnown) {
    std::set<int> ids;
    std::erase_if(records, [&](const auto& record) { return !isKnown(idOf(*record)) || !ids.insert(idOf(*record)).second; });
}
