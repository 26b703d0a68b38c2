#pragma once

#include "game/cinematics/cinematic.h"

/// What invaders do to a bystander: told once, before the first level.
class Tutorial_CoconCinematic : public LevelCinematic {
public:
    void Play(std::function<void()> onCinematicEnd) override;
    void Skip() override;
    void OnCinematicEnd() override;

    FIELDS_OF(LevelCinematic)

private:
    Ref<Atmosphere> _light;
    float _startStrange = 1; // strength of its shadows before
};
