#pragma once

#include "engine/core/math.h"

#include <vector>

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
