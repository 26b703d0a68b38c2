#pragma once

#include "game/contracts/game_clock.h"
#include "game/data/config/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"

// What a player has lived through before a test begins.

/// The player knows the cut scenes on the way to the map and on it.
inline void TakeStoryAsSeen() {
    auto& game = Progress::game();
    game.Tutorial_Players_CinematicShowed = game.Tutorial_Players_CinematicAtMapShowed = true;
}

/// Nothing on the map is new to him either: no place that opens, no ship that leaves.
inline void TakeMapAsSeen() {
    TakeStoryAsSeen();
    for (const int ship : {1, 2}) Progress::levels().GetUFOInMapByID(ship)->isAnimaited = true;
    auto& settings = Progress::settings();
    settings.libraryNewContentShowed = settings.cinemaNewContentShowed = settings.arenaNewContentShowed = settings.launchpadNewContentShowed = true;
}

inline void Win(int pack, int level, int stars) {
    bool all = false, added = false;
    Progress::levels().GetLevel(pack, level)->SetCompleteCurrentStage(stars, all, added);
}

/// So many of each, rubies too.
inline void SetResources(int count) {
    for (const auto type : Prices::ResourcesTypes) Progress::game().SetResourceByType(type, count);
}

/// The game's clock goes on, and nobody plays meanwhile.
inline void Pass(double hours) { *GameClock::Value() += TimeSpan::FromHours(hours); }
