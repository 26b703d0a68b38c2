#pragma once

#include "engine/render/mesh_data.h"

/// One of the seven solids that all models are made of. `size` is the full extent. Cylinder, cone and capsule point along y, a wedge
/// is high at the back and thin in front, a rock has seven flat sides that lean inward.
struct Shape {
    enum class Kind { Box, Wedge, Cylinder, Cone, Sphere, Capsule, Rock };

    Kind kind = Kind::Box;
    Vec3 position;
    Quat rotation;
    Vec3 size = {1, 1, 1};
    float bevel = -1; ///< in units; negative: 0.18 times the shortest edge, but at most 0.06
    float gloss = 0.25f;
    float glow = 0;
    Color color;

    float Bevel() const;
    /// Signed distance from the surface to a point, negative inside; exact enough for ambient occlusion.
    float Distance(Vec3 point) const;
    float Reach() const { return size.Length() * 0.5f; }
};

struct ShapeDetail {
    float sides = 1;       ///< multiplies the number of sides of round shapes
    float longest = 0.45f; ///< greatest distance between vertices on long faces, so that occlusion can vary there
    float finest = 0;      ///< edges with a bevel narrower than this stay sharp, which saves the most triangles, but leaves gaps in an outline
    float slanted = 0;     ///< bevels narrower than this are one strip, not two: half the triangles, still smoothly lit
};

/// Adds the triangles of one shape, without ambient occlusion.
void BuildShape(const Shape& shape, const ShapeDetail& detail, MeshData& mesh);
