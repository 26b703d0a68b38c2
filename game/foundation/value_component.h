#pragma once

#include "engine/core/event.h"

class IReadOnlyValueComponent {
public:
    virtual ~IReadOnlyValueComponent() = default;
    virtual Event<float>& onChangeCurrent() = 0;
    virtual Event<float>& onChangeMax() = 0;
    /// Raised whenever the current value is set to exactly 0, even if it was 0 before.
    virtual Event<>& onCurrentIsOver() = 0;
    virtual float Current() const = 0;
    virtual float Max() const = 0;
};

/// A number between two bounds: hit points, damage multipliers. Starts at 0, even if that is out of bounds.
class ValueComponent : public Tracked, public IReadOnlyValueComponent {
public:
    explicit ValueComponent(float min = 0) : Min(min) {}
    ValueComponent(float min, float max) : Min(min) { SetMax(max); }

    float Current() const override { return _current; }
    float Max() const override { return _max; }
    /// Throws if the value is out of bounds.
    void SetCurrent(float value);
    /// Lowers the current value, too, if necessary. Throws if `value` is negative.
    void SetMax(float value);
    void Decrease(float value); ///< stops at `Min`; a negative amount isn't clamped
    void Increase(float value); ///< stops at the maximum; a negative amount isn't clamped

    Event<float>& onChangeCurrent() override { return _onChangeCurrent; }
    Event<float>& onChangeMax() override { return _onChangeMax; }
    Event<>& onCurrentIsOver() override { return _onCurrentIsOver; }

    float Min;

private:
    float _current = 0;
    float _max = 0;
    Event<float> _onChangeCurrent, _onChangeMax;
    Event<> _onCurrentIsOver;
};
