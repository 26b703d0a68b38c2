#pragma once

#include "game/data/progress/game_section.h"

/// The player knows the cut scenes on the way to the map and on it.
inline void TakeStoryAsSeen() {
    auto& game = Progress::game();
    game.Tutorial_Players_CinematicShowed = game.Tutorial_Players_CinematicAtMapShowed = true;
}
