#pragma once

#include "engine/core/math.h"

#include <vector>

/// Points of Bezier curves; `t` is 0 at the first control point and 1 at the last.
namespace Bezier {
Vec3 GetPoint(Vec3 p0, Vec3 p1, Vec3 p2, float t);
Vec3 GetPoint(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t);
}

/// A smooth track through waypoints, in equal steps.
namespace SmoothWayPoints {
Vec3 GetCatmullRomPosition(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3);
int ClampListPos(int pos, int count);
std::vector<Vec3> GenerateCatmullRomByPoints(const std::vector<Vec3>& sourcePoints, int countPointsPerUnit, bool isLooping);
float CalcDist(const std::vector<Vec3>& wayPoints, bool isLooping);
/// Resamples a path into as many equal steps as it has points. A closed path ends at its first point.
std::vector<Vec3> DivisionIntoEqualsParts(const std::vector<Vec3>& wayPoints, bool isLooping);
/// Empty if there are too few points.
std::vector<Vec3> GenerateSmoothWayByPoints(const std::vector<Vec3>& sourcePoints, int countPointsPerUnit, bool isLooping);
}
