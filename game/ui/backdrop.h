#pragma once

#include "engine/ui/widget.h"

/// Makes its widget large enough for any window: the picture behind a screen loses its sides in an upright one, and never ends
/// before the screen does. The car that stands in it grows along and stays on its shadow.
class Backdrop : public Component {
public:
    FIELDS_OF(Component, _car)

protected:
    void OnFirstFrame() override { _height = _car->offset.y; }
    void OnLateFrame() override;

private:
    Ref<Widget> _car;
    float _height = 0; // of the car, as authored
};
