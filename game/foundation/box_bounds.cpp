#include "game/foundation/box_bounds.h"

COMPONENT(BoxBounds)

Bounds GetWorldBounds(const Mat4& matrix, Vec3 center, Vec3 size) {
    const Vec3 x = matrix.TransformDirection(Vec3::Right()), y = matrix.TransformDirection(Vec3::Up()),
               z = matrix.TransformDirection(Vec3::Forward());
    const Vec3 half = Vec3{std::abs(x.x) * size.x + std::abs(y.x) * size.y + std::abs(z.x) * size.z,
                           std::abs(x.y) * size.x + std::abs(y.y) * size.y + std::abs(z.y) * size.z,
                           std::abs(x.z) * size.x + std::abs(y.z) * size.y + std::abs(z.z) * size.z} *
                      0.5f;
    const Vec3 worldCenter = matrix.TransformPoint(center);
    return {worldCenter - half, worldCenter + half};
}

Bounds BoxBounds::GlobalWorldBounds() const { return GetWorldBounds(GetTransform().Matrix(), _center, _size); }
