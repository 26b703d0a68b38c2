#include "game/foundation/vector_helper.h"

#include "engine/core/random.h"
#include "engine/physics/physics.h"

#include <cmath>

namespace VectorHelper {
Vec3 Random() {
    const float x = ::Random::Value(), y = ::Random::Value(), z = ::Random::Value();
    return {x, y, z};
}

float GetAngleByAxisXZ(const IReadOnlyTransform& point, Vec3 targetPosition) {
    const Vec3 toTarget = (targetPosition - point.Position()).Flat(), forward = point.Forward().Flat();
    const float angle = Angle(toTarget, forward);
    return toTarget.z * forward.x - toTarget.x * forward.z >= 0 ? angle : -angle;
}

Quat RotateTowards(const Quat& from, const Quat& to, float degrees) {
    const float angle = Angle(from, to);
    return angle > degrees ? Slerp(from, to, degrees / angle) : to;
}

Vec3 CalcBallisticVelocity(Vec3 from, Vec3 target, float angleInDegrees) {
    const Vec3 toTarget = (target - from).Flat();
    const float height = target.y - from.y, distance = toTarget.Length();
    const float angle = angleInDegrees * DegToRad, gravity = Physics::Gravity().y;
    const float cosine = std::cos(angle);
    const float speed = std::sqrt(std::abs(distance * distance * gravity / (cosine * cosine * 2 * (height - distance * std::tan(angle)))));
    const Vec3 velocity = Quat::Look(toTarget) * Quat::Euler(-angleInDegrees, 0, 0) * Vec3::Forward() * speed;
    return velocity.IsFinite() ? velocity : Vec3{};
}
}
