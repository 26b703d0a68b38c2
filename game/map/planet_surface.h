#pragma once

#include "engine/render/mesh_data.h"
#include "engine/scene/scene_object.h"

#include <string>
#include <vector>

/// A country of the globe: where a pack of levels lies.
struct MapLand {
    int pack = 0;
    Color color;
    std::vector<std::string> things; ///< shapes that stand around
    int count = 30;
    FIELDS(pack, color, things, count)
};

/// Makes the ground of the globe from the places of its levels: sea, lands, roads, and what stands beside them.
class Map_PlanetSurface : public Component {
public:
    FIELDS_OF(Component, radius, _sea, _road, _lands, _stars)

protected:
    void OnFirstFrame() override;

private:
    struct Spot {
        Vec3 place; // a direction from the middle
        int land;
        float size; // nothing stands within it
    };
    void FindSpots();
    /// From its middle, as a direction.
    Vec3 Towards(Vec3 point) const;
    Mesh MakeGround() const;
    Mesh MakeRoads();
    Mesh MakeThings() const;
    Mesh MakeShell(float size, Color color, uint8_t glow) const;
    Mesh MakeStars() const;
    void Show(const char* name, Mesh mesh, bool hasInk);
    /// How far inside a land a place is, in units; the land's index beside it.
    std::pair<float, int> LandAt(Vec3 place) const;

    float radius = 9.6f;
    Color _sea = Color::Hex(0x3FB4C8), _road = Color::Hex(0xF6E3B4);
    std::vector<MapLand> _lands;
    int _stars = 2000;
    std::vector<Spot> _spots;
};
