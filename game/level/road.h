#pragma once

#include "game/places/layout.h"

class SceneObject;

/// Where the things of a level go: the line that one drives, the pads, and the free places in an order of their own, of which each
/// holds one thing.
class Road {
public:
    using Spot = Layout::Spot;

    /// `things` gets what is put, and `seed` shuffles the free places.
    Road(SceneObject& things, const Layout& layout, const JsonDocument& row, unsigned seed);

    SceneObject& PutAt(const Spot& spot, const char* thing);
    /// Numbered from the start on.
    void PutGates(const char* gate, int count);

    /// On the next free place; null when none is left.
    SceneObject* Put(const char* thing);
    /// So many, each on a free place.
    void Put(const char* thing, int count);
    /// On that which is farthest from all of these.
    SceneObject* PutFarFrom(const std::vector<Vec3>& places, const char* thing);
    /// Free places at some distance come first from now on. Tells how many.
    int BeginFarFrom(Vec3 place, float distance);

    /// The level asks for more than its place has.
    void Lack(const char* what) const;

    const JsonDocument& row; ///< of the level
    const Spot start;
    const std::vector<Spot> pads; ///< the heliport or a friend; a button; a panel
    const std::vector<Spot> line; ///< in driving order

private:
    SceneObject& Take(std::vector<Spot>::iterator spot, const char* thing);

    SceneObject& _things;
    std::vector<Spot> _free;
};
