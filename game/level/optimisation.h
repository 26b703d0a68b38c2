#pragma once

#include "game/level/rotator.h"

#include <vector>

/// Traffic far from the player's car rests, out of sight.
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

/// What turns far from the player's car stands still; a sixtieth of all is looked at in each frame. When the level is over,
/// nearly everything does.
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
