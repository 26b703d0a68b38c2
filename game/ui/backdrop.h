#pragma once

#include "engine/ui/widget.h"

/// Scales the picture behind a screen so that it fills any window; in portrait, its sides are cut off. The car in front of it and
/// the car's shadow grow, too.
class Backdrop : public Component {
public:
    /// Whether the images of both the backdrop and the car are ready.
    bool IsDrawn() const;

    FIELDS_OF(Component, _car, _shadow)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<Image> _car, _shadow;
    float _height = 0, _shadowHeight = 0; // vertical positions, as authored
};
