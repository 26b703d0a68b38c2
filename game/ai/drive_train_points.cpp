#include "game/ai/drive_train_points.h"

#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "engine/scene/transform.h"

#include <algorithm>

DriveTrainPoints::DriveTrainPoints(std::vector<Vec3> points, std::vector<Ref<Transform>> transforms, float offsetTransforms, bool isReverse)
    : _points(std::move(points)), _transforms(std::move(transforms)), _lastIndexesPos(_transforms.size()), _isReverse(isReverse) {
    if (_points.size() >= 3 && Spacing(0) > 0 && Spacing(_points.size() / 2) > 0) {
        _offsetPointsForTransforms = CalcOffsetPointsByDist(offsetTransforms);
    } else { // an unusable track: the train stands still
        Log::Warning("Zero points");
        _points.clear();
    }
}

float DriveTrainPoints::Spacing(size_t first) const { return Distance(_points.at(first), _points.at((first + 1) % _points.size())); }
float DriveTrainPoints::CalcOffsetPointsBySpeedStat(float speed) const { return speed * Time::Step() / Spacing(_points.size() / 2); }
float DriveTrainPoints::CalcOffsetPointsByDist(float dist) const { return dist / Spacing(0); }

void DriveTrainPoints::Run() {
    _isRunning = true;
    for (size_t i = 0; !_points.empty() && i < _transforms.size(); ++i) {
        Place(i);
        if (_transforms[i]) _transforms[i]->LookAt(_points[size_t(_lastIndexesPos[i] + 1) % _points.size()]);
    }
}

void DriveTrainPoints::MoveOn() {
    const int count = int(_points.size());
    _currentIndexPosFloat += CalcOffsetPointsBySpeed();
    if (int(_currentIndexPosFloat) > count - 1) { // the last point is also the first one of the next lap
        if (_isReverse) std::ranges::reverse(_points);
        _currentIndexPosFloat = float((int(_currentIndexPosFloat) - count + 1) % count);
    }
    for (size_t i = 0; i < _transforms.size(); ++i) Place(i);
}

void DriveTrainPoints::Place(size_t index) {
    const int count = int(_points.size());
    int point = int(_currentIndexPosFloat - _offsetPointsForTransforms * float(index)) % count;
    if (point < 0) point += count;
    if (!_transforms[index]) return;
    Transform& transform = *_transforms[index];
    const Vec3 position = _points[size_t(point)];
    if (point != _lastIndexesPos[index]) transform.LookAt(position);
    transform.SetPosition(position);
    _lastIndexesPos[index] = point;
}
