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

/// The pupils of a car's model, if it has any.
class CarEyes {
public:
    void Find(const SceneObject& model);
    bool Exist() const { return _left.transform || _right.transform; }
    /// Turns the pupils by `yaw` degrees to the right, at most 30 to either side, and `pitch` degrees down.
    void Look(float yaw, float pitch) const;
    /// Makes `car` look at the player: turns its pupils toward the camera.
    void LookAtViewer(const Transform& car) const;

private:
    ModelJoint _left, _right;
};
