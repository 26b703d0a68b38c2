#pragma once

#include "game/contracts/cars.h"

#include <vector>

class Transform;

/// Slides a train along its track like beads on a wire: the locomotive first, each wagon so many points behind. The car's speed
/// counts in plain units a second here.
class DriveTrainPoints : public AbstractDrive {
public:
    /// The points stand equally far apart; the track is a ring, or goes there and back with `isReverse`.
    DriveTrainPoints(std::vector<Vec3> points, std::vector<Ref<Transform>> transforms, float offsetTransforms, bool isReverse);

    /// The train stands on its track from now on, and goes as soon as its car may.
    void Run() override;
    void Stop() override { _isRunning = false; }
    void LogicEveryFrame() override {
        if (_isRunning && !_points.empty()) MoveOn();
    }

    /// Points a step.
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
