#pragma once

#include "engine/scene/scene_object.h"

#include <cstdint>
#include <span>
#include <vector>

/// Finds drivable points and paths in the loaded level.
namespace Navigation {
enum class PathStatus { None, Partial, Complete };

/// A static shape that ground vehicles drive on or around.
struct Solid {
    Mat4 transform;
    Vec3 size;                           ///< full size of a box, which is centered on `transform`
    bool isGround;                       ///< false: the solid is an obstacle, and not even its top is drivable
    std::span<const Vec3> vertices = {}; ///< three vertices per triangle, in local space; empty: a box
};

/// Builds the navigation mesh of everything that can be reached from `start`. Returns false if there is nothing to drive on. Takes
/// 0.2 s for a level of 120 by 120 units, and hardly any time if nothing has changed since the last call.
bool Bake(std::span<const Solid> solids, Vec3 start = {});
/// Builds the mesh from the static colliders of the loaded scenes: those on `groundLayers` are ground, those on `wallLayers`
/// obstacles. Paths also avoid every `NavigationObstacle`. Returns immediately; queries wait until the mesh is ready.
void BakeScene(uint32_t groundLayers, uint32_t wallLayers, Vec3 start = {});
void Clear();
bool IsReady();

/// Finds the nearest drivable point within a horizontal radius, up to 50 units higher or lower. False when there is none.
bool NearestPoint(Vec3 position, float radius, Vec3& point);
/// Finds the points where the path bends, both ends included. A path with bends has extra points about every 3 units, a straight one
/// only its ends. `Partial` means that the path ends as close to the target as possible.
PathStatus FindPath(Vec3 from, Vec3 to, std::vector<Vec3>& corners);
/// Picks a random drivable point, evenly distributed by area.
bool RandomPoint(Vec3& point);
}

/// Makes paths go around its object, unless the detour is long. The object has to exist when the mesh is built, and should stay in its
/// place. Once it is inactive or destroyed, paths may cross the place again.
class NavigationObstacle : public Component {
public:
    float radius = 2; ///< of the avoided area, in units. Leave room for half a car.
    FIELDS_OF(Component, radius)
};

/// Builds the navigation mesh of a level before anything starts to drive. Place it on open ground: only what can be reached from there
/// is drivable.
class NavigationMesh : public Component {
public:
    FIELDS_OF(Component, _groundLayers, _wallLayers)

protected:
    void OnFirstFrame() override;
    void OnDestroyed() override;

private:
    std::vector<std::string> _groundLayers = {"Ground"};
    std::vector<std::string> _wallLayers = {"Object", "ObjectOff"}; // cars can pass through objects on `ObjectOff`, but AI drivers avoid them
};
