#pragma once

#include "game/contracts/actors.h"

#include <vector>

/// A fixed place where a position is asked for. Its owner keeps it; others refer to it.
class PositionWrapper : public Tracked, public virtual IReadOnlyPosition {
public:
    explicit PositionWrapper(Vec3 position) : _position(position) {}
    Vec3 Position() const override { return _position; }
    void SetPosition(Vec3 position) { _position = position; }

private:
    Vec3 _position;
};

class Transform;

/// A transform of the scene, read at each call.
class TransformWrapper : public Tracked, public virtual IReadOnlyTransform {
public:
    explicit TransformWrapper(const Transform& transform);
    Vec3 Position() const override;
    Vec3 Forward() const override;
    Quat Rotation() const override;

private:
    Ref<const Transform> _transform;
};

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

/// Curves from the first to the last point, t 0 to 1.
namespace Bezier {
Vec3 GetPoint(Vec3 p0, Vec3 p1, Vec3 p2, float t);
Vec3 GetPoint(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t);
}

/// A track through way points, cut into equal steps.
namespace SmoothWayPoints {
Vec3 GetCatmullRomPosition(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3);
int ClampListPos(int pos, int count);
std::vector<Vec3> GenerateCatmullRomByPoints(const std::vector<Vec3>& sourcePoints, int countPointsPerUnit, bool isLooping);
float CalcDist(const std::vector<Vec3>& wayPoints, bool isLooping);
/// As many steps as there are way points. A ring ends in the point where it begins.
std::vector<Vec3> DivisionIntoEqualsParts(const std::vector<Vec3>& wayPoints, bool isLooping);
/// Empty when there are too few points for a way.
std::vector<Vec3> GenerateSmoothWayByPoints(const std::vector<Vec3>& sourcePoints, int countPointsPerUnit, bool isLooping);
}
