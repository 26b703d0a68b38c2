#include "engine/scene/transform.h"

#include "engine/core/log.h"
#include "engine/scene/world.h"

#include <stdexcept>

namespace {
Vec3 Divide(Vec3 v, Vec3 by) { return {by.x != 0 ? v.x / by.x : 0, by.y != 0 ? v.y / by.y : 0, by.z != 0 ? v.z / by.z : 0}; }
}

COMPONENT(Transform)

Transform::~Transform() = default;

const Transform::ScaledPose& Transform::InWorld() const {
    if (!_dirty) return _world;
    _dirty = false;
    if (!_parent) return _world = {_local, _scale};
    const ScaledPose& parent = _parent->InWorld();
    _world.pose.position = parent.pose * (parent.scale * _local.position);
    _world.pose.rotation = parent.pose.rotation * _local.rotation;
    _world.scale = parent.scale * _scale;
    return _world;
}

void Transform::Changed(bool tellWatcher, bool byWatcher) {
    // If this transform was already dirty, so are its descendants, and their watchers were notified: no need to visit them again.
    // Exception: watchers may have ignored the last movement because another watcher caused it (`_movedByWatcher`). Any other change
    // notifies them again.
    const bool known = _dirty && (byWatcher || !_movedByWatcher);
    if (!known) _movedByWatcher = byWatcher;
    _dirty = true;
    if (_watcher && tellWatcher) _watcher->OnPoseWritten(byWatcher);
    if (known) return;
    for (const auto& child : _children) child->_transform->Changed(true, byWatcher);
}

void Transform::SetLocalFrom(const Pose& world) {
    if (!_parent) {
        _local = world;
        return;
    }
    const ScaledPose& parent = _parent->InWorld();
    const Quat back = parent.pose.rotation.Inverse();
    _local = {Divide(back * (world.position - parent.pose.position), parent.scale), (back * world.rotation).Normalized()};
}

void Transform::SetPosition(Vec3 position) { SetPose({position, Rotation()}); }
void Transform::SetRotation(const Quat& rotation) { SetPose({Position(), rotation}); }

void Transform::SetPose(const Pose& pose) {
    if (!pose.position.IsFinite() || !pose.rotation.IsFinite()) {
        Log::Error("\"{}\" was given a pose that isn't a number", Name());
        return;
    }
    SetLocalFrom(pose);
    Changed();
}

void Transform::SetPoseAsWatcher(const Pose& pose) {
    SetLocalFrom(pose);
    Changed(false, true);
}

void Transform::LookAt(Vec3 point, Vec3 up) {
    if ((point - Position()).SqrLength() > 1e-10f) SetRotation(Quat::Look(point - Position(), up));
}

void Transform::SetLocalPosition(Vec3 position) {
    if (!position.IsFinite()) {
        Log::Error("\"{}\" was given a position that isn't a number", Name());
        return;
    }
    _local.position = position;
    Changed();
}

void Transform::SetLocalRotation(const Quat& rotation) {
    if (!rotation.IsFinite()) {
        Log::Error("\"{}\" was given a rotation that isn't a number", Name());
        return;
    }
    _local.rotation = rotation.Normalized();
    Changed();
}

void Transform::SetLocalScale(Vec3 scale) {
    if (!scale.IsFinite()) {
        Log::Error("\"{}\" was given a scale that isn't a number", Name());
        return;
    }
    _scale = scale;
    Changed();
}

Vec3 Transform::TransformPoint(Vec3 local) const { return InWorld().pose * (InWorld().scale * local); }
Vec3 Transform::InverseTransformPoint(Vec3 world) const { return Divide(Rotation().Inverse() * (world - Position()), Scale()); }

void Transform::SetParent(Transform* parent, bool keepWorldPose) {
    if (parent == _parent || !IsAlive() || (parent && (!parent->IsAlive() || parent->IsChildOf(*this)))) return;
    const ScaledPose world = InWorld();
    ++_hierarchyRevision;
    Scene& scene = _object->GetScene();
    auto taken = World::TakeOut(*_object);
    if (!taken) throw std::logic_error("\"" + Name() + "\" doesn't live yet and can't change its parent");
    _parent = parent;
    if (parent) {
        parent->_children.push_back(std::move(taken));
        _object->_scene = nullptr;
    } else {
        World::Get().AddRoot(scene, std::move(taken));
    }
    if (keepWorldPose) {
        SetLocalFrom(world.pose);
        _scale = parent ? Divide(world.scale, parent->InWorld().scale) : world.scale;
    }
    Changed();
    World::Get().Refresh(*_object);
}

bool Transform::IsChildOf(const Transform& other) const {
    for (const Transform* each = this; each; each = each->_parent)
        if (each == &other) return true;
    return false;
}

Transform& Transform::Child(int index) const { return *_children.at(size_t(index))->_transform; }

void Transform::DestroyChildren() {
    for (int i = ChildCount() - 1; i >= 0; i = std::min(i, ChildCount()) - 1) Child(i).Object().Destroy();
}

int Transform::SiblingIndex() const {
    const auto& family = _parent ? _parent->_children : _object->GetScene()._roots;
    for (size_t i = 0; i < family.size(); ++i)
        if (family[i].get() == _object) return int(i);
    return 0;
}

void Transform::SetSiblingIndex(int index) {
    auto& family = _parent ? _parent->_children : _object->GetScene()._roots;
    auto taken = World::TakeOut(*_object);
    if (!taken) return;
    family.insert(family.begin() + std::clamp(index, 0, int(family.size())), std::move(taken));
}
