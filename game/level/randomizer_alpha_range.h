#pragma once

#include "engine/scene/scene_object.h"

/// Makes a ground mark, picture or text flicker by fading its opacity from one random value to the next.
class RandomizerAlphaRange : public Component {
public:
    float minAlpha = 0.1f, maxAlpha = 0.9f, speedChange = 1;
    FIELDS_OF(Component, minAlpha, maxAlpha, speedChange)

protected:
    void OnFirstFrame() override { _current = _target = minAlpha; }
    void OnFrame() override;

private:
    float _current = 0, _target = 0;
};
