#pragma once

#include "game/places/level_layout.h"

class SceneObject;

/// Places the objects of a level: along its route, at special places beside the road, and on free spots in random order. Each free
/// spot gets one object.
class ObjectPlacer {
public:
    using Spot = LevelLayout::Spot;

    /// Everything that is placed becomes a child of `parent`. `seed` shuffles the free spots.
    ObjectPlacer(SceneObject& parent, const LevelLayout& layout, const JsonDocument& row, unsigned seed);

    SceneObject& PutAt(const Spot& spot, const char* name);
    /// Places gates along the route, numbered from the start.
    void PutGates(const char* gate, int count);

    /// Places an object on the next free spot. Null if none is left.
    SceneObject* Put(const char* name);
    /// Places `count` objects, each on a free spot.
    void Put(const char* name, int count);
    /// Places an object on the free spot farthest from all of these positions. Null if none is left.
    SceneObject* PutFarFrom(const std::vector<Vec3>& positions, const char* name);
    /// Makes `Put` start with free spots farther than `distance` from `position`. Returns how many of those there are.
    int BeginFarFrom(Vec3 position, float distance);

    /// Logs that the environment has too few of something for this level.
    void LogShortage(const char* what) const;

    const JsonDocument& row; ///< the level's row in levels.json
    const Spot start;
    const std::vector<Spot> pads; ///< special places beside the road, by index: 0 has room for a helicopter, 1 for a button, 2 for a control panel
    const std::vector<Spot> line; ///< the route, in driving order

private:
    SceneObject& Take(std::vector<Spot>::iterator spot, const char* name);

    SceneObject& _parent;
    std::vector<Spot> _free;
};
