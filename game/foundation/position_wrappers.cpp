#include "game/foundation/position_wrappers.h"

#include "engine/scene/transform.h"

TransformWrapper::TransformWrapper(const Transform& transform) : _transform(&transform) {}
Vec3 TransformWrapper::Position() const { return _transform->Position(); }
Vec3 TransformWrapper::Forward() const { return _transform->Forward(); }
Quat TransformWrapper::Rotation() const { return _transform->Rotation(); }
