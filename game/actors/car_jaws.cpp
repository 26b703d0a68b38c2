#include "game/actors/car_jaws.h"

ModelJoint ModelJoint::Find(const SceneObject& model, std::string_view name) {
    SceneObject* found = model.Find(name);
    if (!found) return {};
    Transform& transform = found->GetTransform();
    return {&transform, transform.LocalPosition(), transform.LocalRotation()};
}
void ModelJoint::Put(Vec3 shift, Vec3 turn) const {
    if (!transform) return;
    transform->SetLocalPosition(position + shift);
    transform->SetLocalRotation(rotation * Quat::Euler(turn));
}

void CarJaws::Find(const SceneObject& model) {
    _up = ModelJoint::Find(model, "jaw_up");
    _low = ModelJoint::Find(model, "jaw_low");
    _left = ModelJoint::Find(model, "jaw_l");
    _right = ModelJoint::Find(model, "jaw_r");
}
void CarJaws::Open(float share) const {
    _low.Put({0, 0, -0.26f + 0.32f * share}, {10 * share, 0, 0});
    _up.Put({}, {-32 * share, 0, 0});
    _right.Put({}, {0, 26 * share, 0});
    _left.Put({}, {0, -26 * share, 0});
}
