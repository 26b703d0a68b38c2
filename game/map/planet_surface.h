#pragma once

#include "engine/render/mesh_data.h"
#include "engine/scene/scene_object.h"

#include <string>
#include <vector>

/// A country on the globe, with the levels of one pack.
struct MapLand {
    int pack = 0;
    Color color;
    std::vector<std::string> things; ///< scenery files in assets/shapes
    int count = 30;
    FIELDS(pack, color, things, count)
};

/// Builds the globe's surface from the positions of its levels: sea, countries, roads and scenery.
class Map_PlanetSurface : public Component {
public:
    FIELDS_OF(Component, radius, _sea, _road, _lands, _stars)

protected:
    void OnFirstFrame() override;

private:
    struct Spot {
        Vec3 direction; // from the globe's center
        int land;
        float size; // radius that stays free of scenery
    };
    void FindSpots();
    /// Direction from the globe's center to `point`.
    Vec3 Towards(Vec3 point) const;
    Mesh MakeGround() const;
    Mesh MakeRoads();
    Mesh MakeScenery() const;
    Mesh MakeShell(Vec3 eye, float size, Color color, uint8_t glow) const;
    Mesh MakeStars() const;
    void Show(const char* name, Mesh mesh, bool hasInk, Transform* parent = nullptr);
    /// Finds the land that is closest to a point of the globe, given by its direction from the center. Returns the point's distance
    /// from that land's shore, in units and positive on land, and the land's index in `_lands`.
    std::pair<float, int> LandAt(Vec3 direction) const;

    float radius = 9.6f;
    Color _sea = Color::Hex(0x3FB4C8), _road = Color::Hex(0xF6E3B4);
    std::vector<MapLand> _lands;
    int _stars = 2000;
    std::vector<Spot> _spots;
};
