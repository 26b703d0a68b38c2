#pragma once

#include "game/level/rotator.h"

#include <vector>

/// Deactivates civilian cars far from the player's car.
class OptimizeCivilCarByDist : public Component {
public:
    float MinDistToDisableCarCivil = 30;
    int MaxCountFixedFrame_CalcDist = 60;
    FIELDS_OF(Component, MinDistToDisableCarCivil, MaxCountFixedFrame_CalcDist)

protected:
    void OnStep() override;

private:
    int _steps = 0;
};

/// Disables all `Rotator`s far from the player's car, checking a sixtieth of them per frame. At the end of the level it disables all
/// whose `NeedOffAfterFinishGame` is set.
class DisablingRotatorByDistance : public Component {
public:
    float distance = 30;
    FIELDS_OF(Component, distance)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    void Disable();

    std::vector<Ref<Rotator>> _rotatorsList;
    bool _hasLooked = false;
    size_t _iterator = 0;
};
