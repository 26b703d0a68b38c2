#pragma once

#include "game/contracts/cars.h"
#include "game/foundation/frames_coroutine_handler.h"

#include <memory>
#include <vector>

class Transform;

/// Slides a train along its track like beads on a wire: the locomotive first, each wagon so many points behind. The car's speed
/// counts in plain units a second here.
class DriveTrainPoints : public AbstractDrive {
public:
    /// The points stand equally far apart; the track is a ring, or goes there and back with `isReverse`.
    DriveTrainPoints(std::vector<Vec3> points, std::vector<Ref<Transform>> transforms, float offsetTransforms, bool isReverse);

    void Run() override { _framesCoroutineHandler.Run(); }
    void Stop() override { _framesCoroutineHandler.Stop(); }
    void LogicEveryFrame() override { _framesCoroutineHandler.NextFrame(); }

    void SetDrivePoints(std::vector<Vec3> points);
    /// Points a step.
    float CalcOffsetPointsBySpeed() const { return CalcOffsetPointsBySpeedStat(CarMovable().MaxSpeedStat()); }
    float CalcOffsetPointsBySpeedStat(float speed) const;
    float CalcOffsetPointsByDist(float dist) const;

private:
    FramesRoutine Move();
    void MoveOn();
    void Place(size_t index);
    float Spacing(size_t first) const;

    std::vector<Vec3> _points;
    std::vector<Ref<Transform>> _transforms;
    std::vector<int> _lastIndexesPos;
    float _offsetTransforms;
    float _offsetPointsForTransforms = 25;
    float _currentIndexPosFloat = 0;
    bool _isReverse;
    FramesCoroutineHandler _framesCoroutineHandler{Move()};
};
