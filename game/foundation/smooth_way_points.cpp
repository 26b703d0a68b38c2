#include "game/foundation/smooth_way_points.h"

#include <cmath>

namespace Bezier {
Vec3 GetPoint(Vec3 p0, Vec3 p1, Vec3 p2, float t) {
    t = Clamp01(t);
    const float u = 1 - t;
    return u * u * p0 + 2 * u * t * p1 + t * t * p2;
}

Vec3 GetPoint(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) {
    t = Clamp01(t);
    const float u = 1 - t;
    return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
}
}

namespace SmoothWayPoints {
Vec3 GetCatmullRomPosition(float t, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3) {
    return 0.5f * (2 * p1 + (p2 - p0) * t + (2 * p0 - 5 * p1 + 4 * p2 - p3) * (t * t) + (3 * p1 - p0 - 3 * p2 + p3) * (t * t * t));
}

int ClampListPos(int pos, int count) {
    if (pos < 0) pos = count - 1;
    return pos > count ? 1 : pos > count - 1 ? 0 : pos;
}

std::vector<Vec3> GenerateCatmullRomByPoints(const std::vector<Vec3>& sourcePoints, int countPointsPerUnit, bool isLooping) {
    const int count = int(sourcePoints.size());
    std::vector<Vec3> path;
    if (count < 2) return path;
    const auto at = [&](int pos) { return sourcePoints.at(size_t(ClampListPos(pos, count))); };
    for (int i = 0; i < count; ++i) {
        if (!isLooping && (i == 0 || i >= count - 2)) continue;
        const Vec3 p0 = at(i - 1), p1 = at(i), p2 = at(i + 1), p3 = at(i + 2);
        const float length = Distance(p1, p2);
        if (length <= 0) continue;
        const float step = 1 / (length * float(countPointsPerUnit));
        for (int j = 1, points = ToInt(std::floor(1 / step)); j <= points; ++j)
            path.push_back(GetCatmullRomPosition(step * float(j), p0, p1, p2, p3));
    }
    return path;
}

float CalcDist(const std::vector<Vec3>& wayPoints, bool isLooping) {
    double length = 0; // a float would lose precision over thousands of points
    for (size_t i = 1; i < wayPoints.size(); ++i) length += Distance(wayPoints[i - 1], wayPoints[i]);
    if (isLooping && !wayPoints.empty()) length += Distance(wayPoints.back(), wayPoints.front());
    return float(length);
}

std::vector<Vec3> DivisionIntoEqualsParts(const std::vector<Vec3>& wayPoints, bool isLooping) {
    std::vector<Vec3> path;
    if (wayPoints.empty()) return path;
    const size_t count = wayPoints.size();
    const double step = double(CalcDist(wayPoints, isLooping)) / double(count);
    path.push_back(wayPoints.front());
    if (step <= 0) return path;
    double walked = 0;
    for (size_t i = 0; i < (isLooping ? count : count - 1); ++i) {
        const Vec3 from = wayPoints[i], to = wayPoints[(i + 1) % count];
        const double length = Distance(from, to);
        while (path.size() < count && step * double(path.size()) <= walked + length)
            path.push_back(Lerp(from, to, float((step * double(path.size()) - walked) / length)));
        walked += length;
    }
    path.push_back(isLooping ? wayPoints.front() : wayPoints.back());
    return path;
}

std::vector<Vec3> GenerateSmoothWayByPoints(const std::vector<Vec3>& sourcePoints, int countPointsPerUnit, bool isLooping) {
    return DivisionIntoEqualsParts(GenerateCatmullRomByPoints(sourcePoints, countPointsPerUnit, isLooping), isLooping);
}
}
