#pragma once

#include "engine/scene/scene_object.h"

#include <cstdint>
#include <span>
#include <vector>

/// Where one can drive in the loaded level.
namespace Navigation {
enum class PathStatus { None, Partial, Complete };

/// Something fixed that ground vehicles drive on or around.
struct Solid {
    Mat4 place;
    Vec3 size;                          ///< of a box around its middle
    bool isGround;                      ///< else nobody drives on top of it
    std::span<const Vec3> corners = {}; ///< triangles instead of a box, in local space
};

/// Makes the mesh of these. What can't be reached from `start` is left out. Takes 0.2 s for a level of 120 units, and
/// hardly any time for the one that was made last.
bool Bake(std::span<const Solid> solids, Vec3 start = {});
/// From the fixed colliders of the loaded scenes: those on `groundLayers` are ground, those on `wallLayers` are in the way. Returns at
/// once; whoever asks before the mesh is there waits for it.
void BakeScene(uint32_t groundLayers, uint32_t wallLayers, Vec3 start = {});
void Clear();
bool IsReady();

/// The nearest drivable point within a radius on the ground, whatever the height. False when there is none.
bool NearestPoint(Vec3 position, float radius, Vec3& point);
/// The corners of the way, both ends included. A way with a bend has extra corners about every 3 units, a straight one just
/// its ends. Partial: it ends as near as one can get.
PathStatus FindPath(Vec3 from, Vec3 to, std::vector<Vec3>& corners);
/// A drivable point somewhere, drawn evenly by area.
bool RandomPoint(Vec3& point);
}

/// Put on open ground in a level scene, it makes the mesh around itself before anything there starts to drive.
class NavigationMesh : public Component {
public:
    FIELDS_OF(Component, _groundLayers, _wallLayers)

protected:
    void OnFirstFrame() override;
    void OnDestroyed() override;

private:
    std::vector<std::string> _groundLayers = {"Ground"};
    std::vector<std::string> _wallLayers = {"Object", "ObjectOff"}; // nobody bumps into the second, but drivers keep off
};
