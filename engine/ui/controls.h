#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"

#include <string>
#include <vector>

/// A control that can be pressed by touch or with one of its keys. Keys only work if a touch would: the button is visible, uncovered
/// and enabled.
class Button : public PointerTarget, public IAnimatable {
public:
    Event<> onClick, onDown, onUp;

    bool IsInteractable() const; ///< also false while a parent widget isn't interactable
    void SetInteractable(bool interactable) { _isInteractable = interactable; }
    bool IsPressed() const { return _fingers > 0; }
    const std::vector<std::string>& Keys() const { return _keys; }
    /// Acts as if the button had been pressed and released.
    virtual void Click();

    void OnPointerDown(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;

    /// Returns the factor that dims a button while it isn't interactable; otherwise 1.
    float OpacityFactor() const { return _isInteractable || !_fades ? 1 : 0.5f; }
    /// All enabled buttons that have keys.
    static const std::vector<Button*>& WithKeys();

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(PointerTarget, _isInteractable, _fades, _keys, _call, _sound)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

    /// Calls the method named in `_call`, on this object or the nearest parent that has it.
    void CallMethod(std::string_view argument);

    bool _isInteractable = true;
    bool _fades = true; // dimmed while it isn't interactable
    std::vector<std::string> _keys;
    std::string _call; // "Method" or "Method(argument)"
    std::string _sound = "ui_press";

private:
    int _fingers = 0;   // number of fingers and keys that hold the button down
    float _pressed = 0; // animated, 0 to 1
};

/// Calls its method with true when it is pressed and with false when it is released.
class HoldButton : public Button {
public:
    void Click() override { onClick(); }
    bool TakesHeld() const override { return _takesHeld; }
    void OnPointerDown(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;
    FIELDS_OF(Button, _takesHeld)

private:
    bool _takesHeld = false;
};

/// An on/off switch. Its child "Knob" slides to the other side.
class Toggle : public PointerTarget {
public:
    Event<bool> onChanged;
    bool IsOn() const { return _isOn; }
    void SetOn(bool on, bool tell = true);
    void OnPointerUp(Vec2 point, bool inside) override;
    FIELDS_OF(PointerTarget, _isOn)

protected:
    void OnEnabled() override { _shown = -1; }
    void OnFrame() override;

private:
    bool _isOn = false;
    float _shown = -1;
};

/// A slider for a value from 0 to 1. The first Bar below it and the child "Knob" show the value.
class Slider : public PointerTarget {
public:
    Event<float> onChanged; ///< also raised by `SetValue`
    float Value() const { return _value; }
    void SetValue(float value);
    void OnPointerDown(Vec2 point) override { OnPointerDrag(point); }
    void OnPointerDrag(Vec2 point) override;
    bool WantsDrag(Vec2 direction) const override { return std::abs(direction.x) > std::abs(direction.y); }
    FIELDS_OF(PointerTarget, _value)

protected:
    void OnEnabled() override;
    void OnFrame() override;

private:
    float _value = 0;
    Ref<Bar> _fill;
    Ref<Transform> _knob;
};

/// An on-screen joystick. Each axis goes from -1 to 1.
class Joystick : public PointerTarget {
public:
    Vec2 Value() const { return IsRunning() ? _value : Vec2{}; }
    void OnPointerDown(Vec2 point) override { OnPointerDrag(point); }
    void OnPointerDrag(Vec2 point) override;
    void OnPointerUp(Vec2, bool) override { Move({}); }
    bool WantsDrag(Vec2) const override { return true; }
    bool TakesHeld() const override { return true; } // a thumb may be down before the joystick appears
    FIELDS_OF(PointerTarget)

private:
    void Move(Vec2 value);
    Vec2 _value;
};

/// A single-line text field. The first Text below it shows the value.
class TextInput : public PointerTarget {
public:
    Event<const std::string&> onChanged, onSubmit;
    int maxLetters = 40;
    const std::string& Value() const { return _value; }
    void SetValue(std::string value);
    /// Only one text field at a time can have the keyboard focus. While one has it, buttons ignore all keys but Escape. A touch
    /// elsewhere ends the focus.
    bool IsFocused() const { return _focused == this; }
    void SetFocused(bool focused);
    /// Focuses the field and dims its value, which is replaced by what the player types.
    void Propose();
    static bool HasKeyboard() { return _focused.Get() != nullptr; }
    void OnPointerUp(Vec2 point, bool inside) override;
    FIELDS_OF(PointerTarget, maxLetters)

protected:
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override { SetFocused(false); }

private:
    static inline Ref<TextInput> _focused;
    std::string _value, _shown;
    bool _isProposed = false;
};
