#pragma once

#include "game/places/level_layout.h"
#include "game/places/sightline.h"

/// The meshes of an environment: its painted ground and all scenery, merged by grid squares.
namespace Scenery {
/// What happens when a car hits a prop.
ENUM(Meets, flat, breaks, loose, solid, posts)
struct Kind {
    float radius = 0.5f, height = 1;
    Meets meets{};
    std::string templateName; ///< template for props that break or come loose
    std::string moves;        ///< template in `landmarks` of the prop's moving part; empty if it has none
    Mesh mesh;                ///< with baked ambient occlusion
    Mesh plain;               ///< simplified, to cast the shadow
    std::vector<Shape> shapes;
};
/// Returns a kind of prop, created once and cached. If it's unknown, logs that and returns null.
const Kind* FindKind(const std::string& name);

/// Writes a color in the format of a mesh's vertices, multiplied by a light and a tint.
void Put(uint8_t (&into)[4], const Color& color, float light = 1, const Color& tint = {});
/// Returns the tint for everything at that position.
Color TintAt(const LevelLayout& layout, Vec3 position);

std::vector<Mesh> MakeGround(const LevelLayout& layout);
/// Makes the small details of the ground: curbs and joints in town; grass, flowers and stones.
std::vector<Mesh> MakeGroundDetails(const LevelLayout& layout);
/// A pool of light on the ground: around lanterns and crystals, at night also below lamps.
struct Light {
    Vec3 position;
    float radius;
    Color color;
};
std::vector<Light> FindLights(const LevelLayout& layout, bool isNight);
/// The meshes of houses, rocks, boxes and fixed props.
struct StaticProps {
    std::vector<Mesh> seen;
    std::vector<Mesh> shadows;                  ///< simplified meshes that only cast shadows
    std::vector<Sightline::Occluder> occluders; ///< what can hide a car
};
StaticProps MakeStaticProps(const LevelLayout& layout);
}
