#pragma once

#include "game/contracts/game_clock.h"
#include "game/data/config/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"

// Helpers for what a player has done before a test starts.

/// Marks the cut scenes before the map and on it as seen.
inline void MarkStoryAsSeen() {
    auto& game = Progress::game();
    game.Tutorial_Players_CinematicShowed = game.Tutorial_Players_CinematicAtMapShowed = true;
}

/// Also marks everything new on the map as seen: places that open, ships that leave.
inline void MarkMapAsSeen() {
    MarkStoryAsSeen();
    for (const int ship : {1, 2}) Progress::levels().GetUFOInMapByID(ship)->isAnimaited = true;
    auto& settings = Progress::settings();
    settings.libraryNewContentShowed = settings.cinemaNewContentShowed = settings.arenaNewContentShowed = settings.launchpadNewContentShowed = true;
}

inline void Win(int pack, int level, int stars) {
    bool all = false, added = false;
    Progress::levels().GetLevel(pack, level)->SetCompleteCurrentStage(stars, all, added);
}

/// Sets the amount of every resource, including rubies.
inline void SetResources(int count) {
    for (const auto type : Prices::ResourcesTypes) Progress::game().SetResourceByType(type, count);
}

/// Advances the game's clock as if the game were closed.
inline void AdvanceHours(double hours) { *GameClock::Value() += TimeSpan::FromHours(hours); }
