#pragma once

#include "engine/core/enums.h"
#include "engine/core/math.h"

/// What an animator can change of a component besides pose and active flag.
ENUM(AnimatedProperty, Opacity, Color, Fill, Touchable, Interactable, FieldOfView, Size)

/// Implemented by widgets, sprites, lights and cameras. Single numbers and switches travel in `r` (on is 1).
class IAnimatable {
public:
    virtual ~IAnimatable() = default;
    /// False when the component has no such property.
    virtual bool GetAnimated(AnimatedProperty property, Color& value) const = 0;
    virtual bool SetAnimated(AnimatedProperty property, const Color& value) = 0;
};
