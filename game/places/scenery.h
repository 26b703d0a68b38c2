#pragma once

#include "game/places/layout.h"
#include "game/places/sightline.h"

/// What a place looks like: its painted ground, and everything that stands around, merged by regions.
namespace Scenery {
/// How a thing meets cars.
ENUM(Meets, flat, breaks, loose, solid, posts)
struct Kind {
    float radius = 0.5f, height = 1;
    Meets meets{};
    std::string thing; ///< the template of what breaks or flies off
    std::string moves; ///< the template in `landmarks` of what moves on it; mostly none
    Mesh mesh;         ///< with its own shade
    Mesh plain;        ///< for its shadow
    std::vector<Shape> shapes;
};
/// Null, and a log line, for an unknown kind. Made once and kept.
const Kind* FindKind(const std::string& name);

/// Writes a colour as a corner of a mesh has it, times a light and a tint.
void Put(uint8_t (&into)[4], const Color& color, float light = 1, const Color& tint = {});
/// Multiplies the colours of what stands or lies there.
Color TintAt(const Layout& layout, Vec3 place);

std::vector<Mesh> MakeGround(const Layout& layout);
/// Kerbs and joints in town; grass, flowers and stones elsewhere.
std::vector<Mesh> MakeSmallThings(const Layout& layout);
/// Flat light around lanterns and crystals, at night under the lamps as well.
struct Light {
    Vec3 position;
    float radius;
    Color color;
};
std::vector<Light> FindLights(const Layout& layout, bool isNight);
/// Houses, rocks, boxes and the things that nothing moves.
struct Standing {
    std::vector<Mesh> seen;
    std::vector<Mesh> shadows;         ///< plainer solids that throw its shadow
    std::vector<Sightline::Bulk> tall; ///< what can hide a car
};
Standing MakeStanding(const Layout& layout);
}
