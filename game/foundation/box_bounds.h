#pragma once

#include "engine/scene/scene_object.h"

/// The hit box of a weapon: hits whatever touches it.
class BoxBounds : public Component {
public:
    Bounds GlobalWorldBounds() const;

private:
    Vec3 _center;           // in local space
    Vec3 _size = {1, 1, 1}; // in local space

    FIELDS_OF(Component, _center, _size)
};

/// Returns the world-space AABB of a transformed box.
Bounds GetWorldBounds(const Mat4& matrix, Vec3 center, Vec3 size);
