#pragma once

#include "engine/core/math.h"
#include "engine/scene/component.h"

#include <memory>
#include <vector>

class SceneObject;

/// Notified when the pose of a transform or of one of its ancestors is written. The watcher has to read the pose to be notified of the
/// next change. Physics bodies follow their transforms this way.
class IPoseWatcher {
public:
    /// `byWatcher` is true if an ancestor was moved by its own watcher.
    virtual void OnPoseWritten(bool byWatcher) = 0;

protected:
    ~IPoseWatcher() = default;
};

/// Position, rotation and scale of an object, and its parent and children. Scales are multiplied per axis; shear is ignored.
class Transform final : public Component {
public:
    ~Transform() override;

    Vec3 Position() const { return InWorld().pose.position; }
    Quat Rotation() const { return InWorld().pose.rotation; }
    Pose GetPose() const { return InWorld().pose; }
    Vec3 Scale() const { return InWorld().scale; }
    Vec3 EulerAngles() const { return Rotation().ToEuler(); }
    Vec3 Forward() const { return Rotation() * Vec3::Forward(); }
    Vec3 Up() const { return Rotation() * Vec3::Up(); }
    Vec3 Right() const { return Rotation() * Vec3::Right(); }

    // Values that aren't finite are logged and ignored.
    void SetPosition(Vec3 position);
    void SetRotation(const Quat& rotation);
    void SetEulerAngles(Vec3 degrees) { SetRotation(Quat::Euler(degrees)); }
    void SetPose(const Pose& pose);
    void LookAt(Vec3 point, Vec3 up = Vec3::Up());
    void Translate(Vec3 offset) { SetPosition(Position() + offset); }

    Vec3 LocalPosition() const { return _local.position; }
    Quat LocalRotation() const { return _local.rotation; }
    Vec3 LocalEulerAngles() const { return _local.rotation.ToEuler(); }
    Vec3 LocalScale() const { return _scale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(const Quat& rotation);
    void SetLocalEulerAngles(Vec3 degrees) { SetLocalRotation(Quat::Euler(degrees)); }
    void SetLocalScale(Vec3 scale);

    Vec3 TransformPoint(Vec3 local) const;
    Vec3 InverseTransformPoint(Vec3 world) const;
    Vec3 TransformDirection(Vec3 local) const { return Rotation() * local; }
    Vec3 InverseTransformDirection(Vec3 world) const { return Rotation().Inverse() * world; }
    Mat4 Matrix() const { return Mat4::FromPose(InWorld().pose, InWorld().scale); }

    Transform* Parent() const { return _parent; }
    /// A null parent makes this a root of its scene. Without `keepWorldPose` the local pose is kept.
    void SetParent(Transform* parent, bool keepWorldPose = true);
    bool IsChildOf(const Transform& other) const; ///< also true for itself
    /// Destroyed children are removed immediately: to destroy several, walk backward or use `DestroyChildren`.
    int ChildCount() const { return int(_children.size()); }
    Transform& Child(int index) const;
    void DestroyChildren();
    int SiblingIndex() const;
    void SetSiblingIndex(int index); ///< clamped

    /// Incremented whenever any object changes its parent.
    static uint32_t HierarchyRevision() { return _hierarchyRevision; }

    void SetWatcher(IPoseWatcher* watcher) { _watcher = watcher; }
    /// `SetPose` for the transform's own watcher, which isn't notified of its own change.
    void SetPoseAsWatcher(const Pose& pose);

    FIELDS_OF(Component)

private:
    friend class SceneObject;
    friend class World;
    struct ScaledPose {
        Pose pose;
        Vec3 scale = Vec3::One();
    };

    const ScaledPose& InWorld() const;
    void Changed(bool tellWatcher = true, bool byWatcher = false);
    void SetLocalFrom(const Pose& world);

    Pose _local;
    Vec3 _scale = Vec3::One();
    mutable ScaledPose _world;
    mutable bool _dirty = true;
    bool _movedByWatcher = false; // dirty only because a watcher moved an ancestor
    IPoseWatcher* _watcher = nullptr;
    static inline uint32_t _hierarchyRevision = 0;
    Transform* _parent = nullptr;
    std::vector<std::unique_ptr<SceneObject>> _children;
};
