#pragma once

#include "game/data/config/levels.h"

#include <algorithm>

/// Returns the number of levels in the campaign, or in one of its packs.
inline int CountLevels(int onlyPack = 0) {
    int count = 0;
    for (const auto& pack : LevelsConfig::Instance().Packs) {
        if (pack.Pack == 0 || (onlyPack && pack.Pack != onlyPack)) continue;
        count += int(std::ranges::count_if(pack.Levels, [](const auto& level) { return level.type != LevelsConfig::LevelClass::Types::Arena; }));
    }
    return count;
}
