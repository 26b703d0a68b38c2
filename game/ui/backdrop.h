#pragma once

#include "engine/ui/widget.h"

/// Makes its widget large enough for any window: the picture behind a screen loses its sides in an upright one, and never ends
/// before the screen does. The car that stands in it grows along and stays on its shadow.
class Backdrop : public Component {
public:
    /// Whether the car can be seen as well as the place.
    bool IsDrawn() const;

    FIELDS_OF(Component, _car)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<Image> _car;
    float _height = 0; // of the car, as authored
};
