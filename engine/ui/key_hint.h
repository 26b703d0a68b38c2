#pragma once

#include "engine/ui/controls.h"

/// A HoldButton that shows its keys. The mouse can't press it: clicks go to the 3D scene behind it.
class KeyHint : public HoldButton {
public:
    FIELDS_OF(HoldButton)
};
