#pragma once

#include "engine/scene/scene_object.h"

#include <vector>

/// The track of a train: a smooth curve through points of the scene.
class SmoothWayMono : public Component {
public:
    /// Computed again at each call: cache the result.
    std::vector<Vec3> GetSmoothWayPoints() const;
    void SetPoints(std::vector<Ref<Transform>> points) { _wayPointsTransforms = std::move(points); }
    bool IsReverse() const { return _isReverseAfterLoop; }

private:
    std::vector<Ref<Transform>> _wayPointsTransforms;
    bool _isLooping = true;
    bool _isReverseAfterLoop = false;
    int _countPointsPerUnit = 100;

    FIELDS_OF(Component, _wayPointsTransforms, _isLooping, _isReverseAfterLoop, _countPointsPerUnit)
};
