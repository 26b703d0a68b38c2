#pragma once

#include <string>

/// Returns a text like "LEVEL B2".
std::string LevelCaption(int pack, int level);
/// Like `LevelCaption`, but "BOSS LEVEL" with the boss's name for boss levels, and "TUTORIAL" for the tutorial.
std::string LevelTitle(int pack, int level);
/// Like `LevelTitle`, but just "BOSS 2" for boss levels.
std::string ShortLevelTitle(int pack, int level);
