#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

/// What a level's row and its scene are called: "2_11" is the eleventh level of the second pack.
namespace LevelName {
std::string Of(int pack, int level);
/// Pack and level. None when the text names no level.
std::optional<std::pair<int, int>> Parse(std::string_view name);
}
