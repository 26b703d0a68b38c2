#pragma once

#include "engine/core/enums.h"
#include "engine/core/math.h"

#include <optional>

/// What an animator can change of a component besides pose and active flag.
ENUM(AnimatedProperty, Opacity, Color, Fill, Touchable, Interactable, FieldOfView, Size)

/// On its way between an animator and a field, which it reads or writes. Numbers and switches travel in `r` (on is 1).
class AnimatedValue {
public:
    AnimatedValue() = default; ///< reads
    explicit AnimatedValue(const Color& written) : _value(written), _writes(true) {}
    const Color& Get() const { return _value; }

    // Each is true, so that a component can return what it says.
    bool Take(Color& field) {
        if (_writes) field = _value;
        else _value = field;
        return true;
    }
    bool Take(std::optional<Color>& field, const Color& otherwise) {
        if (_writes) field = _value;
        else _value = field.value_or(otherwise);
        return true;
    }
    bool Take(float& field) {
        if (_writes) field = _value.r;
        else _value = {field, 0, 0, 0};
        return true;
    }
    bool Take(Vec2& field) {
        if (_writes) field = {_value.r, _value.g};
        else _value = {field.x, field.y, 0, 0};
        return true;
    }
    bool Take(bool& field) {
        if (_writes) field = _value.r > 0.5f;
        else _value = {float(field), 0, 0, 0};
        return true;
    }
    /// 0 to 1.
    bool TakeShare(float& field) {
        Take(field);
        if (_writes) field = Clamp01(field);
        return true;
    }

private:
    Color _value;
    bool _writes = false;
};

/// Implemented by widgets, sprites, lights and cameras.
class IAnimatable {
public:
    virtual ~IAnimatable() = default;
    /// Lets the value take the field behind a property. False when the component has no such property.
    virtual bool Animate(AnimatedProperty property, AnimatedValue& value) = 0;
};
