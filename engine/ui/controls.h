#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"

#include <string>
#include <vector>

/// Can be pressed, by a finger or by its keys. A press by key counts only when the button could be touched: shown, uncovered
/// and enabled.
class Button : public PointerTarget, public IAnimatable {
public:
    Event<> onClick, onDown, onUp;

    bool IsInteractable() const; ///< also asks what it lies on
    void SetInteractable(bool interactable) { _isInteractable = interactable; }
    bool IsPressed() const { return _fingers > 0; }
    const std::vector<std::string>& Keys() const { return _keys; }
    /// As if it had been pressed and let go.
    virtual void Click();

    void OnPointerDown(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;

    /// How much fainter it looks because nobody can press it.
    float Faintness() const { return _isInteractable || !_fades ? 1 : 0.5f; }
    /// The running ones that have keys.
    static const std::vector<Button*>& WithKeys();

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(PointerTarget, _isInteractable, _fades, _keys, _call, _sound)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

    /// Calls the method written in the file on the nearest object upwards that has it.
    void CallMethod(std::string_view argument);

    bool _isInteractable = true;
    bool _fades = true; // while it is not interactable
    std::vector<std::string> _keys;
    std::string _call; // "Method" or "Method(argument)"
    std::string _sound = "ui_press";

private:
    int _fingers = 0;   // and keys that hold it
    float _pressed = 0; // as its box shows it
};

/// Calls its method with true when it is pressed and with false when it is let go.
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

/// On or off; the child "Knob" glides.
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

/// 0 to 1 along its track. The first Bar below it and the child "Knob" follow.
class Slider : public PointerTarget {
public:
    Event<float> onChanged; ///< also raised by code that writes
    float Value() const { return _value; }
    void SetValue(float value);
    void OnPointerDown(Vec2 point) override { OnPointerDrag(point); }
    void OnPointerDrag(Vec2 point) override;
    bool WantsDrag(Vec2 way) const override { return std::abs(way.x) > std::abs(way.y); }
    FIELDS_OF(PointerTarget, _value)

protected:
    void OnEnabled() override;
    void OnFrame() override;

private:
    float _value = 0;
    Ref<Bar> _fill;
    Ref<Transform> _knob;
};

/// A knob in a ring: -1 to 1 each way.
class Joystick : public PointerTarget {
public:
    Vec2 Value() const { return IsRunning() ? _value : Vec2{}; }
    void OnPointerDown(Vec2 point) override { OnPointerDrag(point); }
    void OnPointerDrag(Vec2 point) override;
    void OnPointerUp(Vec2, bool) override { Move({}); }
    bool WantsDrag(Vec2) const override { return true; }
    bool TakesHeld() const override { return true; } // a thumb may wait on it
    FIELDS_OF(PointerTarget)

private:
    void Move(Vec2 value);
    Vec2 _value;
};

/// One line that the player types, shown by the first Text below it.
class TextInput : public PointerTarget {
public:
    Event<const std::string&> onChanged, onSubmit;
    int maxLetters = 40;
    const std::string& Value() const { return _value; }
    void SetValue(std::string value);
    /// Only one has the keyboard; buttons then hear of no key but Escape. A touch elsewhere takes it away.
    bool IsFocused() const { return _focused == this; }
    void SetFocused(bool focused);
    /// Takes the keyboard. The value looks faint, and what is typed comes in its place.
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
