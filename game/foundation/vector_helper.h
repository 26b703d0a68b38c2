#pragma once

#include "game/contracts/actors.h"

namespace VectorHelper {
/// Each part 0 to 1.
Vec3 Random();
/// In the plane of the ground, -180 to 180: 0 straight ahead, positive on the left, +180 behind.
float GetAngleByAxisXZ(const IReadOnlyTransform& point, Vec3 targetPosition);
/// Turns by at most so many degrees.
Quat RotateTowards(const Quat& from, const Quat& to, float degrees);
/// The speed with which a throw at that angle comes down on the target; zero when no throw does.
Vec3 CalcBallisticVelocity(Vec3 from, Vec3 target, float angleInDegrees);
}
