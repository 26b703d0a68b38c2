#pragma once

#include "engine/scene/scene_object.h"

/// A part of a model that turns about its hinge. Models that lack it take no notice.
struct ModelJoint {
    static ModelJoint Find(const SceneObject& model, std::string_view name);
    /// From where it rests.
    void Put(Vec3 shift, Vec3 turn) const;

    Ref<Transform> transform;
    Vec3 position;
    Quat rotation;
};

/// The mouth of every car that has one.
class CarJaws {
public:
    void Find(const SceneObject& model);
    /// 0: shut, a third: at rest, 1: wide open.
    void Open(float share) const;

private:
    ModelJoint _up, _low, _left, _right;
};
