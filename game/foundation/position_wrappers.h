#pragma once

#include "game/contracts/actors.h"

class Transform;

/// A fixed position for code that expects an `IReadOnlyPosition`. That code only keeps a reference, so the owner must keep this alive.
class PositionWrapper : public Tracked, public virtual IReadOnlyPosition {
public:
    explicit PositionWrapper(Vec3 position) : _position(position) {}
    Vec3 Position() const override { return _position; }
    void SetPosition(Vec3 position) { _position = position; }

private:
    Vec3 _position;
};

/// A transform of the scene as an `IReadOnlyTransform`, read at each call.
class TransformWrapper : public Tracked, public virtual IReadOnlyTransform {
public:
    explicit TransformWrapper(const Transform& transform);
    Vec3 Position() const override;
    Vec3 Forward() const override;
    Quat Rotation() const override;

private:
    Ref<const Transform> _transform;
};
