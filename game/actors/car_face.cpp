#include "game/actors/car_face.h"

#include "engine/render/camera.h"

#include <algorithm>

ModelJoint ModelJoint::Find(const SceneObject& model, std::string_view name) {
    SceneObject* found = model.Find(name);
    if (!found) return {};
    Transform& transform = found->GetTransform();
    return {&transform, transform.LocalPosition(), transform.LocalRotation()};
}
void ModelJoint::Put(Vec3 offset, Vec3 angles) const {
    if (!transform) return;
    transform->SetLocalPosition(position + offset);
    transform->SetLocalRotation(rotation * Quat::Euler(angles));
}

void CarJaws::Find(const SceneObject& model) {
    _up = ModelJoint::Find(model, "jaw_up");
    _low = ModelJoint::Find(model, "jaw_low");
    _left = ModelJoint::Find(model, "jaw_l");
    _right = ModelJoint::Find(model, "jaw_r");
}
void CarJaws::Open(float fraction) const {
    _low.Put({0, 0, -0.26f + 0.32f * fraction}, {10 * fraction, 0, 0});
    _up.Put({}, {-32 * fraction, 0, 0});
    _right.Put({}, {0, 26 * fraction, 0});
    _left.Put({}, {0, -26 * fraction, 0});
}

void CarEyes::Find(const SceneObject& model) {
    _left = ModelJoint::Find(model, "pupil_l");
    _right = ModelJoint::Find(model, "pupil_r");
}
void CarEyes::Look(float yaw, float pitch) const {
    const Vec3 gaze = {pitch, std::clamp(yaw, -30.0f, 30.0f), 0};
    _left.Put({}, gaze);
    _right.Put({}, gaze);
}
void CarEyes::LookAtViewer(const Transform& car) const {
    if (!Camera::Main()) return;
    const Vec3 viewer = car.InverseTransformPoint(Camera::Main()->GetTransform().Position());
    Look(std::atan2(viewer.x, viewer.z) * RadToDeg, 30);
}
