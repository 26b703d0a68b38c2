#pragma once

#include "engine/render/mesh_data.h"

/// One of the seven solids that everything is made of. Sizes are whole extents; cylinder, cone and capsule stand along y, a
/// wedge is high at the back and thin in front, a rock has seven cut sides that lean inwards.
struct Shape {
    enum class Kind { Box, Wedge, Cylinder, Cone, Sphere, Capsule, Rock };

    Kind kind = Kind::Box;
    Vec3 position;
    Quat rotation;
    Vec3 size = {1, 1, 1};
    float bevel = -1; ///< below 0: 0.18 of the smallest edge, at most 0.06
    float gloss = 0.25f;
    float glow = 0;
    Color color;

    float Bevel() const;
    /// How far a point is from the surface, negative inside; exact enough for shade.
    float Distance(Vec3 point) const;
    float Reach() const { return size.Length() * 0.5f; }
};

struct ShapeDetail {
    float sides = 1;       ///< times the usual number of sides of round shapes
    float longest = 0.45f; ///< units between corners on long faces, so that shade can change there
    float finest = 0;      ///< edges with a narrower bevel stay sharp: a fraction of the triangles. Not for what has ink
    float slanted = 0;     ///< a narrower bevel is one slope, not two: half the triangles. Light still runs round it
};

/// Adds the triangles of one shape, without occlusion.
void BuildShape(const Shape& shape, const ShapeDetail& detail, MeshData& mesh);
