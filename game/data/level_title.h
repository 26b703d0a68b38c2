#pragma once

#include <string>

/// "LEVEL B2"
std::string LevelCaption(int pack, int level);
/// The same; but of a boss "BOSS LEVEL" with his name, and of the lesson "TUTORIAL".
std::string LevelTitle(int pack, int level);
/// Of a boss just "BOSS 2".
std::string ShortLevelTitle(int pack, int level);
