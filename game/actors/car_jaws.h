#pragma once

#include "engine/scene/scene_object.h"

/// A part of a model that turns about a hinge. Does nothing if the model lacks that part.
struct ModelJoint {
    static ModelJoint Find(const SceneObject& model, std::string_view name);
    /// Moves and rotates the part relative to its rest pose.
    void Put(Vec3 offset, Vec3 angles) const;

    Ref<Transform> transform;
    Vec3 position;
    Quat rotation;
};

/// The jaws of a car's model, if it has any.
class CarJaws {
public:
    void Find(const SceneObject& model);
    /// Sets how far the jaws are open: 0 is shut, a third is at rest, 1 is wide open.
    void Open(float fraction) const;

private:
    ModelJoint _up, _low, _left, _right;
};
