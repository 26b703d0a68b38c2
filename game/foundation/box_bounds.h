#pragma once

#include "engine/scene/scene_object.h"

/// A box on an object in which a weapon hits whatever it touches.
class BoxBounds : public Component {
public:
    /// The upright box around it in the world.
    Bounds GlobalWorldBounds() const;

private:
    Vec3 _center;           // authored, local
    Vec3 _size = {1, 1, 1}; // authored

    FIELDS_OF(Component, _center, _size)
};

/// The upright box around a box that was moved, turned and scaled.
Bounds GetWorldBounds(const Mat4& matrix, Vec3 center, Vec3 size);
