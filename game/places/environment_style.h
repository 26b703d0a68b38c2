#pragma once

#include "engine/core/fields.h"
#include "engine/core/math.h"

#include <map>
#include <string>
#include <vector>

/// How the ground and scenery of an environment look: the part `ground` of its row in assets/config/places.json, with the changes for
/// a time of day.
struct EnvironmentStyle {
    struct Rocks {
        bool isLayered = false;   ///< a mesa; otherwise a boulder with a cap
        std::vector<Color> sides; ///< colors of rock sides, used in turn
        Color top;
        FIELDS(isLayered, sides, top)
    };
    /// Plants and stones scattered over the ground.
    struct Growth {
        CLASS_ENUM(Type, stone, shard, grass, blossom, daisy)
        struct Kind {
            float from = -1; ///< the first kind whose `from` is below a random number (0 to 1) is used
            Type is{};
            Color color;
            FIELDS(from, is, color)
        };
        float density = 0; ///< probability per cell, 0 to 1
        std::vector<Kind> kinds;
        FIELDS(density, kinds)
    };

    /// Returns how all environments look, by name and time of day. An empty time of day stands for the look without any changes.
    static const std::map<std::pair<std::string, std::string>, EnvironmentStyle>& All();
    /// Throws if there is no such environment, or if it has no `ground`.
    static const EnvironmentStyle& Of(const std::string& place, const std::string& hour);

    Color floor, line;              ///< color of the bare ground, and of the marks on roads
    Color backdrop;                 ///< tints the scenery behind the walls, more with distance, so that the road stands out
    bool isPaved = false;           ///< has slabs and curbs; streets are drawn over paths
    bool billboards = false;        ///< has billboards at the roadside, wherever there is no gun turret
    std::vector<std::string> roofs; ///< props on the roofs of its houses, in turn: "pool" is "roof_pool" in kinds.json
    Rocks rocks;
    Growth growth;
    FIELDS(floor, line, backdrop, isPaved, billboards, roofs, rocks, growth)

    std::map<std::string, Color> paints; ///< colors of painted ground, by kind of region
};
