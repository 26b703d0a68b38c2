#include "engine/ui/controls.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painter.h"

#include <algorithm>

COMPONENT(PointerTarget)
COMPONENT(Button)
COMPONENT(Toggle)
COMPONENT(Slider)
COMPONENT(Joystick)
COMPONENT(TextInput)
COMPONENT(ScrollView)
COMPONENT(ModelView)
COMPONENT(Shade)
COMPONENT(CanvasParticles)

std::vector<Button*>& KeyButtons() {
    static std::vector<Button*>& buttons = *new std::vector<Button*>();
    return buttons;
}

// Button

Button::~Button() = default;

void Button::OnEnabled() {
    if (!_keys.empty()) KeyButtons().push_back(this);
}

void Button::OnDisabled() { std::erase(KeyButtons(), this); }

bool Button::IsInteractable() const {
    if (!_isInteractable || !IsRunning()) return false;
    for (const SceneObject* object = &Object(); object; object = object->Parent())
        if (const auto* group = object->Get<OpacityGroup>(); group && !group->isInteractable) return false;
    return true;
}

void Button::ShowPress() {
    if (auto* box = Get<Box>()) box->isPressed = _pressed > 0;
    _spring = 0;
}

void Button::OnPointerDown(Vec2) {
    if (!IsInteractable()) return;
    ++_pressed;
    ShowPress();
    onDown();
}

void Button::OnPointerUp(Vec2, bool inside) {
    if (_pressed == 0) return;
    --_pressed;
    ShowPress();
    const Ref<Button> self = this;
    onUp();
    if (inside && self && IsInteractable()) Click();
}

void Button::Click() {
    const Ref<Button> self = this;
    onClick();
    if (!self || _call.empty()) return;
    const auto open = _call.find('(');
    const std::string method = _call.substr(0, open);
    const std::string argument = open == std::string::npos ? "" : _call.substr(open + 1, _call.rfind(')') - open - 1);
    for (SceneObject* object = &Object(); object; object = object->Parent())
        for (size_t i = 0; i < object->Components().size(); ++i)
            if (object->Components()[i]->Call(method, argument)) return;
    Log::Error("\"{}\": nobody above has a method \"{}\"", Name(), method);
}

void Button::OnFrame() {
    // What hangs on the face goes down with it.
    const auto* box = Get<Box>();
    const float wanted = box && box->isPressed && box->lip > 2 ? box->lip - 2 : 0;
    if (_spring == wanted) return;
    _spring = wanted;
    for (int i = 0; i < GetTransform().ChildCount(); ++i) {
        const Vec3 place = GetTransform().Child(i).LocalPosition();
        GetTransform().Child(i).SetLocalPosition({place.x, -wanted, place.z});
    }
}

bool Button::GetAnimated(AnimatedProperty property, Color& value) const {
    if (property != AnimatedProperty::Interactable) return false;
    value = {float(_isInteractable), 0, 0, 0};
    return true;
}
bool Button::SetAnimated(AnimatedProperty property, const Color& value) {
    if (property != AnimatedProperty::Interactable) return false;
    _isInteractable = value.r > 0.5f;
    return true;
}

// Switches and sliders

void Toggle::SetOn(bool on, bool tell) {
    if (_isOn == on) return;
    _isOn = on;
    if (tell) onChanged(on);
}

void Toggle::OnPointerUp(Vec2, bool inside) {
    if (inside) SetOn(!_isOn);
}

void Toggle::OnFrame() {
    const float wanted = _isOn ? 1 : 0, shown = _shown < 0 ? wanted : MoveTowards(_shown, wanted, Time::RealDelta() / 0.12f);
    if (shown == _shown) return;
    _shown = shown;
    if (auto* box = Get<Box>()) box->style = _isOn ? "Done" : "Well";
    if (SceneObject* knob = Object().Find("Knob")) {
        const auto* widget = Get<Widget>();
        const float room = widget ? widget->size.x / 2 - widget->size.y / 2 : 36;
        knob->GetTransform().SetLocalPosition({-room + 2 * room * shown, 0, 0});
        if (auto* face = knob->Get<Box>()) face->style = _isOn ? "Bone" : "Mist";
    }
}

void Slider::SetValue(float value) {
    _value = Clamp01(value);
    onChanged(_value);
}

void Slider::OnPointerDrag(Vec2 point) {
    const auto* widget = Get<Widget>();
    if (widget && widget->Width() > 0) SetValue((widget->Place().Inverse() * point).x / widget->Width());
}

void Slider::OnFrame() {
    if (auto* fill = Object().GetInChildren<Bar>()) fill->value = _value;
    const auto* widget = Get<Widget>();
    if (SceneObject* knob = Object().Find("Knob"); knob && widget) knob->GetTransform().SetLocalPosition({(_value - 0.5f) * widget->Width(), 0, 0});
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
    const Vec2 way = (point - widget->Center()) / (widget->Width() / 2);
    Move(way.Length() > 1 ? way / way.Length() : way);
}

void Joystick::OnPointerUp(Vec2, bool) { Move({}); }

// Text

void TextInput::SetValue(std::string value) {
    auto letters = Fonts::Letters(value);
    while (int(letters.size()) > maxLetters) {
        letters.pop_back();
        while (!value.empty() && (uint8_t(value.back()) & 0xC0) == 0x80) value.pop_back();
        value.pop_back();
    }
    _value = std::move(value);
    onChanged(_value);
}

void TextInput::SetFocused(bool focused) { _isFocused = focused; }
void TextInput::OnPointerUp(Vec2, bool inside) { _isFocused = inside; }

void TextInput::OnFrame() {
    if (auto* shown = Object().GetInChildren<Text>()) shown->SetText(_value + (_isFocused && int(Time::RealNow() * 2) % 2 == 0 ? "|" : ""));
    if (!_isFocused) return;
    std::string value = _value;
    for (const char c : Input::Typed()) {
        if (c != '\b') {
            value += c;
            continue;
        }
        while (!value.empty() && (uint8_t(value.back()) & 0xC0) == 0x80) value.pop_back();
        if (!value.empty()) value.pop_back();
    }
    if (value != _value) SetValue(std::move(value));
    if (Input::KeyDown("Return")) {
        _isFocused = false;
        onSubmit(_value);
    }
}

// Lists

Widget* ScrollView::Content() const {
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
        if (auto* widget = GetTransform().Child(i).Get<Widget>(); widget && widget->Object().ActiveSelf()) return widget;
    return nullptr;
}

float ScrollView::Range() const {
    const auto *view = Get<Widget>(), *content = Content();
    if (!view || !content) return 0;
    return std::max(0.0f, isHorizontal ? content->Width() - view->Width() : content->Height() - view->Height());
}

float ScrollView::NormalizedPosition() const {
    const float range = Range();
    if (range <= 0) return isHorizontal ? 0 : 1;
    return isHorizontal ? _offset / range : 1 - _offset / range;
}

void ScrollView::SetNormalizedPosition(float position) {
    _speed = 0;
    _offset = Range() * (isHorizontal ? position : 1 - position);
}

Affine ScrollView::ContentPlace(float) const { return isHorizontal ? Affine{1, 0, 0, 1, -_offset, 0} : Affine{1, 0, 0, 1, 0, _offset}; }

bool ScrollView::WantsDrag(Vec2 way) const { return isHorizontal ? std::abs(way.x) > std::abs(way.y) : std::abs(way.y) > std::abs(way.x); }

void ScrollView::OnPointerDown(Vec2 point) {
    _last = isHorizontal ? -point.x : point.y;
    _speed = 0;
}

void ScrollView::OnPointerDrag(Vec2 point) {
    const float place = isHorizontal ? -point.x : point.y, way = place - _last;
    if (!_isDragged && way != 0) {
        _isDragged = true;
        onBeginDrag();
    }
    _last = place;
    const float range = Range();
    _offset += _offset < 0 || _offset > range ? way * 0.4f : way; // beyond its ends it resists
    if (Time::RealDelta() > 0) _speed = way / Time::RealDelta();
}

void ScrollView::OnPointerUp(Vec2, bool) { _isDragged = false; }

void ScrollView::OnFrame() {
    const auto* widget = Get<Widget>();
    if (widget && Input::Wheel() != 0 && widget->Contains(Canvas::FromPixels(Input::Pointer()))) {
        _offset = std::clamp(_offset - Input::Wheel() * 120, 0.0f, Range());
        _speed = 0;
    }
    if (_isDragged || (_speed == 0 && _offset >= 0 && _offset <= Range())) return;
    const float time = Time::RealDelta(), range = Range();
    if (_offset < 0 || _offset > range) { // back to the end
        _speed = 0;
        const float end = std::clamp(_offset, 0.0f, range);
        _offset = std::abs(_offset - end) < 1 ? end : end + (_offset - end) * std::exp(-14 * time);
        return;
    }
    _offset += _speed * time;
    _speed *= std::exp(-5 * time);
    if (std::abs(_speed) < 10) _speed = 0;
}

// Others

void ModelView::Paint(Painter& painter) const {
    if (_target) painter.Picture({0, 0, Width(), Height()}, _target->Texture(), {});
}

void Shade::Paint(Painter& painter) const {
    if (!hole) {
        painter.Box({0, 0, Width(), Height()}, 0, color);
        return;
    }
    const Vec2 low = Place().Inverse() * (hole->Place() * Vec2{}), high = Place().Inverse() * (hole->Place() * Vec2{hole->Width(), hole->Height()});
    painter.Box({0, 0, Width(), low.y}, 0, color);
    painter.Box({0, high.y, Width(), Height() - high.y}, 0, color);
    painter.Box({0, low.y, low.x, high.y - low.y}, 0, color);
    painter.Box({high.x, low.y, Width() - high.x, high.y - low.y}, 0, color);
}

void CanvasParticles::Play() {
    _age = 0;
    _turn += 0.7f;
}

void CanvasParticles::OnFrame() {
    if (_age < 0) return;
    _age += Time::RealDelta();
    if (_age > life) _age = -1;
}

void CanvasParticles::Paint(Painter& painter) const {
    if (_age < 0) return;
    const float t = _age / life, way = speed * life * (1 - (1 - t) * (1 - t)) / 2, side = square * (1 - t);
    for (int i = 0; i < count; ++i) {
        const float angle = _turn + 2 * Pi * float(i) / float(count), reach = way * (i & 1 ? 1 : 0.75f);
        painter.Box({Width() / 2 + std::cos(angle) * reach - side / 2, Height() / 2 + std::sin(angle) * reach - side / 2, side, side}, side * 0.2f, color);
    }
}
