#pragma once

#include "engine/core/enums.h"
#include "engine/core/math.h"

#include <optional>

/// The properties of a component that an animator can change, besides pose and active flag.
ENUM(AnimatedProperty, Opacity, Color, Fill, Touchable, Interactable, FieldOfView, Size)

/// Carries a value between an animator and a component's field, in either direction. Numbers and flags are stored in `r` (true is 1).
class AnimatedValue {
public:
    AnimatedValue() = default; ///< for reading: `Take` copies the field into this value
    explicit AnimatedValue(const Color& written) : _value(written), _writes(true) {}
    const Color& Get() const { return _value; }

    // The `Take` functions always return true, so that `Animate` can return their result.
    bool Take(Color& field) {
        if (_writes) field = _value;
        else _value = field;
        return true;
    }
    bool Take(std::optional<Color>& field, const Color& fallback) {
        if (_writes) field = _value;
        else _value = field.value_or(fallback);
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
    /// `Take` for a fraction: limits a written value to the range of 0 to 1.
    bool TakeFraction(float& field) {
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
    /// Passes the field behind `property` to `value`, which reads or writes it. Returns false if the component has no such property.
    virtual bool Animate(AnimatedProperty property, AnimatedValue& value) = 0;
};
