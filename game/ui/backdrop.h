#pragma once

#include "engine/ui/widget.h"

/// Makes its widget, the picture behind a screen, large enough for any window: a portrait window cuts off its sides. The car in the
/// picture grows with it and stays on its shadow.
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
