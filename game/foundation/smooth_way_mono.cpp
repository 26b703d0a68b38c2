#include "game/foundation/smooth_way_mono.h"

#include "game/foundation/smooth_way_points.h"

COMPONENT(SmoothWayMono)

std::vector<Vec3> SmoothWayMono::GetSmoothWayPoints() const {
    std::vector<Vec3> points;
    for (const auto& transform : _wayPointsTransforms) points.push_back(transform->Position());
    return SmoothWayPoints::GenerateSmoothWayByPoints(points, _countPointsPerUnit, _isLooping);
}
