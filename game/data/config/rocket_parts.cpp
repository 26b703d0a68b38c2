#include "game/data/config/rocket_parts.h"

#include "engine/core/log.h"

RocketPartsConfig::Part* RocketPartsConfig::GetPart(int id) {
    Part* found = FindRow(Parts, [&](const Part& part) { return part.ID == id; });
    if (!found) Log::Error("QOR! ERROR! RocketPartsConfig  wrong ID! {}", id);
    return found;
}
