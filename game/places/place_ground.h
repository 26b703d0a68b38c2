#pragma once

#include "engine/core/fields.h"
#include "engine/core/math.h"

#include <map>
#include <string>
#include <vector>

/// What the levels of a place stand on and between: the part `ground` of its row in assets/config/places.json, and of an hour that
/// wants other colours.
struct PlaceGround {
    struct Rocks {
        bool isLayered = false;   ///< a mesa; else a boulder with a lid
        std::vector<Color> sides; ///< one after another
        Color top;
        FIELDS(isLayered, sides, top)
    };
    /// What is strewn beside the painted ground.
    struct Growth {
        CLASS_ENUM(Type, stone, shard, grass, blossom, daisy)
        struct Kind {
            float from = -1; ///< of the draw from 0 to 1. The first kind that lies below it grows.
            Type is{};
            Color color;
            FIELDS(from, is, color)
        };
        float density = 0; ///< 0 to 1
        std::vector<Kind> kinds;
        FIELDS(density, kinds)
    };

    /// By the name of the place and the hour; without an hour as its row has it.
    static const std::map<std::pair<std::string, std::string>, PlaceGround>& All();
    /// Throws when there is no such place, or nobody drives there.
    static const PlaceGround& Of(const std::string& place, const std::string& hour);

    Color floor, line;              ///< bare ground; the marks on roads
    Color backdrop;                 ///< tints what lies behind the walls, the more the further away: the road is the stage
    bool isPaved = false;           ///< slabs and kerbs; streets lie over paths
    bool adverts = false;           ///< at the roadside, where no gun stands
    std::vector<std::string> roofs; ///< what stands on those of its houses, in turn: "pool" is "roof_pool" in kinds.json
    Rocks rocks;
    Growth growth;
    FIELDS(floor, line, backdrop, isPaved, adverts, roofs, rocks, growth)

    std::map<std::string, Color> paints; ///< by kind of region
};
