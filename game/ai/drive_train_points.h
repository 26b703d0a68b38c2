#pragma once

#include "game/contracts/cars.h"

#include <vector>

class Transform;

/// Slides a train along its track like beads on a wire: the locomotive first, each wagon a fixed number of points behind. The
/// `MaxSpeedStat` of a train is its speed in units per second, not the square of it.
class DriveTrainPoints : public AbstractDrive {
public:
    /// The points must be evenly spaced. The track is a closed loop, or runs back and forth with `isReverse`.
    DriveTrainPoints(std::vector<Vec3> points, std::vector<Ref<Transform>> transforms, float offsetTransforms, bool isReverse);

    /// Puts the train on its track and starts it.
    void Run() override;
    void Stop() override { _isRunning = false; }
    void LogicEveryFrame() override {
        if (_isRunning && !_points.empty()) MoveOn();
    }

    /// Returns the train's speed in track points per physics step.
    float CalcOffsetPointsBySpeed() const { return CalcOffsetPointsBySpeedStat(CarMovable().MaxSpeedStat()); }
    float CalcOffsetPointsBySpeedStat(float speed) const;
    float CalcOffsetPointsByDist(float dist) const;

private:
    void MoveOn();
    void Place(size_t index);
    float Spacing(size_t first) const;

    std::vector<Vec3> _points;
    std::vector<Ref<Transform>> _transforms;
    std::vector<int> _lastIndexesPos;
    float _offsetPointsForTransforms = 0;
    float _currentIndexPosFloat = 0;
    bool _isReverse, _isRunning = false;
};
