#pragma once

#include "game/data/progress/progress.h"

#include <set>

// What is saved may come from another device, from another hand or from a time when the clock was wrong.

/// Somebody who once played with a clock that went ahead would wait for years. What began in the future begins now, and whatever
/// depends on it moves along. For the start, and whenever the clock was set.
void BringDatesBack();
/// Nobody else checks these numbers before he uses them as positions, sizes and sums.
void ClampValues();
/// Whether a newer game gave cars, items or boxes that this one doesn't know. They are put aside until one comes that does.
bool HasNewerThings();
/// Those of the given sections take the place of the ones that wait here.
void PutAside(const Progress::Sections& sections);

/// Keeps the first record of each id that the game knows. Start-up has made sure that there are tables to compare with.
template<class T, class IdOf, class IsKnown> void KeepKnown(std::vector<std::shared_ptr<T>>& records, IdOf&& idOf, IsKnown&& isKnown) {
    std::set<int> ids;
    std::erase_if(records, [&](const auto& record) { return !isKnown(idOf(*record)) || !ids.insert(idOf(*record)).second; });
}
