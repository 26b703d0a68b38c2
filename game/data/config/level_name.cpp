#include "game/data/config/level_name.h"

#include "engine/core/text.h"

std::string LevelName::Of(int pack, int level) { return Format("{}_{}", pack, level); }

std::optional<std::pair<int, int>> LevelName::Parse(std::string_view name) {
    const auto pack = ParseInt(TakeBefore(name, '_')), level = ParseInt(name);
    return pack && level ? std::optional(std::pair(*pack, *level)) : std::nullopt;
}
