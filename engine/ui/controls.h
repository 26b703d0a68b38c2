#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"
#include "engine/ui/visuals.h"

#include <string>
#include <vector>

/// Can be pressed, by a finger or by its keys. A press by key counts only when the button could be touched: shown, uncovered
/// and enabled.
class Button : public PointerTarget, public IAnimatable {
public:
    ~Button() override;

    Event<> onClick, onDown, onUp;

    bool IsInteractable() const; ///< also asks the groups above
    void SetInteractable(bool interactable) { _isInteractable = interactable; }
    bool IsPressed() const { return _pressed > 0; }
    const std::vector<std::string>& Keys() const { return _keys; }
    /// Ends the listeners added by code; the call written in the file stays.
    void RemoveAllListeners() { onClick.Clear(); }
    /// As if it had been pressed and let go.
    void Click();

    void OnPointerDown(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;

    bool GetAnimated(AnimatedProperty property, Color& value) const override;
    bool SetAnimated(AnimatedProperty property, const Color& value) override;

    FIELDS_OF(PointerTarget, _isInteractable, _keys, _call, _sound)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    void ShowPress();

    bool _isInteractable = true;
    std::vector<std::string> _keys;
    std::string _call; // "Method" or "Method(argument)" of a component on this object or above
    std::string _sound = "ui_press";
    int _pressed = 0;
    float _spring = 0;
};

/// On or off; the knob glides.
class Toggle : public PointerTarget {
public:
    Event<bool> onChanged;
    bool IsOn() const { return _isOn; }
    void SetOn(bool on, bool tell = true);
    void OnPointerUp(Vec2 point, bool inside) override;
    FIELDS_OF(PointerTarget, _isOn)

protected:
    void OnFrame() override;

private:
    bool _isOn = false;
    float _shown = -1;
};

/// 0 to 1 along its track. Its children "Fill" (a Bar) and "Knob" follow.
class Slider : public PointerTarget {
public:
    Event<float> onChanged; ///< also raised by code that writes
    float Value() const { return _value; }
    void SetValue(float value);
    void OnPointerDown(Vec2 point) override { OnPointerDrag(point); }
    void OnPointerDrag(Vec2 point) override;
    FIELDS_OF(PointerTarget, _value)

protected:
    void OnFrame() override;

private:
    float _value = 0;
};

/// A knob in a ring: -1 to 1 each way.
class Joystick : public PointerTarget {
public:
    Vec2 Value() const { return _value; }
    void OnPointerDown(Vec2 point) override { OnPointerDrag(point); }
    void OnPointerDrag(Vec2 point) override;
    void OnPointerUp(Vec2, bool) override;
    FIELDS_OF(PointerTarget)

private:
    void Move(Vec2 value);
    Vec2 _value;
};

/// One line of text that the player types.
class TextInput : public PointerTarget {
public:
    Event<const std::string&> onChanged, onSubmit;
    int maxLetters = 40;
    const std::string& Value() const { return _value; }
    void SetValue(std::string value);
    bool IsFocused() const { return _isFocused; }
    void SetFocused(bool focused);
    void OnPointerUp(Vec2 point, bool inside) override;
    FIELDS_OF(PointerTarget, maxLetters)

protected:
    void OnFrame() override;
    void OnDisabled() override { _isFocused = false; }

private:
    std::string _value;
    bool _isFocused = false;
};

/// A window on something larger. Its first child is the content.
class ScrollView : public PointerTarget {
public:
    Event<> onBeginDrag;
    bool isHorizontal = false;

    /// How much is hidden, units.
    float Range() const;
    /// Units scrolled from the top or the left. Not clamped when written.
    float Offset() const { return _offset; }
    void SetOffset(float offset) { _offset = offset; }
    /// 1 is the top, or 0 the left; 1 and 0 when there is nothing to scroll.
    float NormalizedPosition() const;
    void SetNormalizedPosition(float position);
    Widget* Content() const;

    void OnPointerDown(Vec2 point) override;
    void OnPointerDrag(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;
    bool WantsDrag(Vec2 way) const override;

    Affine ContentPlace(float height) const;
    FIELDS_OF(PointerTarget, isHorizontal)

protected:
    void OnFrame() override;

private:
    float _offset = 0, _speed = 0, _last = 0;
    bool _isDragged = false;
};

/// Shows a model from the scene in its place, drawn by a camera of its own.
class ModelView : public Widget {
public:
    FIELDS_OF(Widget)

    void SetTarget(std::shared_ptr<RenderTarget> target) { _target = std::move(target); }

protected:
    void Paint(Painter& painter) const override;

private:
    std::shared_ptr<RenderTarget> _target;
};

/// Covers everything below it; a press on it can close what it stands behind. May leave a hole for something to be pressed.
class Shade : public Widget {
public:
    Color color = Color::Hex(0x06191E, 0.74f);
    Ref<Widget> hole;
    FIELDS_OF(Widget, color)

    Shade() {
        anchor = Anchor::Fill;
        isTouchable = true;
    }

protected:
    void Paint(Painter& painter) const override;
};

/// Little squares that fly out: something was won.
class CanvasParticles : public Widget {
public:
    Color color = Color::Hex(0xFFD21F);
    int count = 8;
    float square = 20, speed = 500, life = 0.5f;
    void Play();
    FIELDS_OF(Widget, color, count, square, speed, life)

protected:
    void OnFrame() override;
    void Paint(Painter& painter) const override;

private:
    float _age = -1;
    float _turn = 0;
};
