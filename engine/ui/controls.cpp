#include "engine/ui/controls.h"

#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/fonts.h"
#include "engine/ui/key_hint.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"

#include <algorithm>
#include <utility>

COMPONENT(Button)
COMPONENT(HoldButton)
COMPONENT(KeyHint)
COMPONENT(Toggle)
COMPONENT(Slider)
COMPONENT(Joystick)
COMPONENT(TextInput)

namespace {
constexpr float PressTime = 0.05f, ReleaseTime = 0.12f;

std::vector<Button*>& KeyButtons() {
    static std::vector<Button*>& buttons = *new std::vector<Button*>();
    return buttons;
}
}

const std::vector<Button*>& Button::WithKeys() { return KeyButtons(); }

void Button::OnEnabled() {
    if (!_keys.empty()) KeyButtons().push_back(this);
}

void Button::OnDisabled() {
    std::erase(KeyButtons(), this);
    if (auto* box = Get<Box>(); box && std::exchange(_pressed, 0.0f) > 0) box->pressed = 0; // otherwise it would look pressed when enabled again
}

bool Button::IsInteractable() const { return _isInteractable && IsRunning() && Pointers::CanInteract(Object()); }

void Button::OnPointerDown(Vec2) {
    if (!IsInteractable() || ++_fingers > 1) return;
    if (!_sound.empty()) Sound::PlayOnce("event:/UI/" + _sound);
    onDown();
}

void Button::OnPointerUp(Vec2, bool inside) {
    if (_fingers == 0) return; // the button wasn't interactable when the finger went down
    const Ref<Button> self = this;
    if (--_fingers == 0) onUp();
    if (inside && self && IsInteractable()) Click();
}

void Button::Click() {
    const Ref<Button> self = this;
    onClick();
    if (!self || _call.empty()) return;
    const auto open = _call.find('(');
    CallMethod(open == std::string::npos ? std::string_view{} : std::string_view(_call).substr(open + 1, _call.rfind(')') - open - 1));
}

void Button::CallMethod(std::string_view argument) {
    const std::string method = _call.substr(0, _call.find('(')), value(argument);
    for (SceneObject* object = &Object(); object; object = object->Parent())
        for (size_t i = 0; i < object->Components().size(); ++i)
            if (object->Components()[i]->Call(method, value)) return;
    Log::Error("\"{}\": nobody above has a method \"{}\"", Name(), method);
}

void Button::OnFrame() {
    const float wanted = _fingers > 0 ? 1 : 0;
    if (_pressed == wanted) return;
    _pressed = MoveTowards(_pressed, wanted, Time::RealDelta() / (wanted > 0 ? PressTime : ReleaseTime));
    auto* box = Get<Box>();
    if (!box) return;
    const float up = -_pressed; // input of the ease-out-back curve below, which makes a released button overshoot
    box->pressed = wanted > 0 ? _pressed : 1 - (1 + 2.7f * up * up * up + 1.7f * up * up);
}

bool Button::Animate(AnimatedProperty property, AnimatedValue& value) {
    return property == AnimatedProperty::Interactable && value.Take(_isInteractable);
}

void HoldButton::OnPointerDown(Vec2 point) {
    const bool was = IsPressed();
    const Ref<HoldButton> self = this;
    Button::OnPointerDown(point);
    if (self && !was && IsPressed() && !_call.empty()) CallMethod("true");
}

void HoldButton::OnPointerUp(Vec2 point, bool inside) {
    const bool was = IsPressed();
    const Ref<HoldButton> self = this;
    Button::OnPointerUp(point, inside);
    if (self && was && !IsPressed() && !_call.empty()) CallMethod("false");
}

void Toggle::SetOn(bool on, bool tell) {
    if (_isOn == on) return;
    _isOn = on;
    if (tell) onChanged(on);
}

void Toggle::OnPointerUp(Vec2, bool inside) {
    if (!inside) return;
    Sound::PlayOnce("event:/UI/ui_switch");
    SetOn(!_isOn);
}

void Toggle::OnFrame() {
    const auto* widget = Get<Widget>();
    const bool isNew = _shown < 0 || (widget && widget->ShownOpacity() <= 0); // the switch wasn't visible before, so don't animate
    const float wanted = _isOn ? 1 : 0, shown = isNew ? wanted : MoveTowards(_shown, wanted, Time::RealDelta() / ReleaseTime);
    if (shown == _shown) return;
    _shown = shown;
    if (auto* box = Get<Box>()) box->style = _isOn ? "Done" : "Well";
    SceneObject* knob = Object().Find("Knob");
    if (!knob || !widget) return;
    const float room = (widget->size.x - widget->size.y) / 2;
    knob->GetTransform().SetLocalPosition({room * (2 * shown - 1), 0, 0});
    if (auto* face = knob->Get<Box>()) face->style = _isOn ? "Bone" : "Mist";
}

void Slider::OnEnabled() {
    _fill = GetInChildren<Bar>();
    if (_fill) _fill->glide = 0;
    SceneObject* knob = Object().Find("Knob");
    _knob = knob ? &knob->GetTransform() : nullptr;
}

void Slider::SetValue(float value) {
    _value = Clamp01(value);
    onChanged(_value);
}

void Slider::OnPointerDrag(Vec2 point) {
    const auto* widget = Get<Widget>();
    if (widget && widget->Width() > 0) SetValue((widget->CanvasTransform().Inverse() * point).x / widget->Width());
}

void Slider::OnFrame() {
    const auto* widget = Get<Widget>();
    if (_fill) _fill->value = _value;
    if (!_knob || !widget) return;
    const Vec3 position{(_value - 0.5f) * widget->Width(), 0, 0};
    if (_knob->LocalPosition() != position) _knob->SetLocalPosition(position);
}

void Joystick::Move(Vec2 value) {
    _value = value;
    const auto* widget = Get<Widget>();
    if (SceneObject* knob = Object().Find("Knob"); knob && widget)
        knob->GetTransform().SetLocalPosition({value.x * widget->Width() / 2, value.y * widget->Height() / 2, 0});
}

void Joystick::OnPointerDrag(Vec2 point) {
    const auto* widget = Get<Widget>();
    if (!widget || widget->Width() <= 0) return;
    const Vec2 offset = (point - widget->Center()) / (widget->Width() / 2);
    Move(offset.Length() > 1 ? offset / offset.Length() : offset);
}

namespace {
/// Removes the last character of a UTF-8 text.
void DropLastCharacter(std::string& text) {
    while (!text.empty() && (uint8_t(text.back()) & 0xC0) == 0x80) text.pop_back();
    if (!text.empty()) text.pop_back();
}
}

void TextInput::SetValue(std::string value) {
    for (int count = Fonts::CountCharacters(value); count > std::max(0, maxLetters); --count) DropLastCharacter(value);
    _value = std::move(value);
    onChanged(_value);
}

void TextInput::OnPointerUp(Vec2, bool inside) { SetFocused(inside); }

void TextInput::SetFocused(bool focused) {
    _isProposed = false;
    if (!focused && !IsFocused()) return;
    _focused = focused ? this : nullptr;
    Input::SetTyping(focused);
}

void TextInput::Propose() {
    SetFocused(true);
    _isProposed = true;
}

void TextInput::OnFrame() {
    const bool isTouched = std::ranges::any_of(Input::Touches(), [](const Touch& touch) { return touch.phase == TouchPhase::Began; });
    if (const auto* widget = Get<Widget>(); isTouched && widget && !Pointers::IsOver(*widget)) SetFocused(false);
    if (IsFocused() && !Input::Typed().empty()) {
        std::string value = std::exchange(_isProposed, false) ? "" : _value;
        for (const char c : Input::Typed()) {
            if (c == '\b') DropLastCharacter(value);
            else value += c;
        }
        if (value != _value) SetValue(std::move(value));
    }
    if (IsFocused() && Input::KeyDown("Return")) {
        SetFocused(false);
        onSubmit(_value);
    }
    auto* text = Object().GetInChildren<Text>();
    if (!text) return;
    text->opacity = _isProposed ? 0.5f : 1;
    text->hidesLast = IsFocused() && int(Time::RealNow() * 2) % 2 != 0;
    std::string shown = IsFocused() ? _value + "|" : _value;
    if (shown == _shown) return;
    _shown = std::move(shown);
    text->SetTypedText(_shown);
}

void TextInput::OnLateFrame() {
    if (IsFocused() && !Pointers::CanInteract(Object())) SetFocused(false); // a key press may have closed the window around this field
}
