#pragma once

#include "game/contracts/actors.h"

namespace VectorHelper {
/// Returns a vector with random components from 0 to 1.
Vec3 Random();
/// Returns the angle to the target in the ground plane, -180 to 180 degrees: 0 straight ahead, positive on the left, +180 behind.
float GetAngleByAxisXZ(const IReadOnlyTransform& point, Vec3 targetPosition);
/// Rotates by at most `degrees`.
Quat RotateTowards(const Quat& from, const Quat& to, float degrees);
/// Returns the velocity at which an object thrown at that angle hits the target. The angle must point above the target, or the throw
/// misses.
Vec3 CalcBallisticVelocity(Vec3 from, Vec3 target, float angleInDegrees);
}
