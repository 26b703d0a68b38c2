#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

/// Names of levels, used in tables and as scene names: "2_11" is level 11 of pack 2.
namespace LevelName {
std::string Of(int pack, int level);
/// Returns pack and level, or nothing when `name` isn't the name of a level.
std::optional<std::pair<int, int>> Parse(std::string_view name);
}
