#pragma once

#include "engine/ui/widget.h"

/// Scales the picture behind a screen so that it fills any window; in portrait, its sides are cut off. The car in the picture grows,
/// too, and stays on its shadow.
class Backdrop : public Component {
public:
    /// Whether the images of both the backdrop and the car are ready.
    bool IsDrawn() const;

    FIELDS_OF(Component, _car)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<Image> _car;
    float _height = 0; // vertical position of the car, as authored
};
