#include "engine/ui/scroll.h"

#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>

COMPONENT(ScrollView)
COMPONENT(ScrollBar)

namespace {
constexpr float Notch = 120;       // units per notch of the mouse wheel
constexpr float Resistance = 0.4f; // beyond its ends, a list follows only this fraction of the finger's movement
constexpr float Flying = 200;      // units per second; touching a faster list only stops it
}

Widget* ScrollView::Content() const {
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
        if (auto* widget = GetTransform().Child(i).Get<Widget>(); widget && widget->Object().ActiveSelf()) return widget;
    return nullptr;
}

float ScrollView::Range() const {
    const auto *view = Get<Widget>(), *content = Content();
    if (!view || !content) return 0;
    return std::max(0.0f, isHorizontal ? content->Width() + _covered - view->Width() : content->Height() - view->Height());
}

void ScrollView::SetOffset(float offset) {
    if (!std::isfinite(offset)) return;
    _offset = offset;
    _speed = 0;
}

float ScrollView::NormalizedPosition() const {
    const float range = Range();
    if (range <= 0) return isHorizontal ? 0 : 1;
    return isHorizontal ? _offset / range : 1 - _offset / range;
}

void ScrollView::SetNormalizedPosition(float position) { SetOffset(Range() * (isHorizontal ? position : 1 - position)); }

void ScrollView::Show(const Widget& widget, float margin) {
    const auto* view = Get<Widget>();
    if (!view) return;
    const Affine inView = view->CanvasTransform().Inverse() * widget.CanvasTransform();
    const Vec2 low = inView * Vec2{}, high = inView * Vec2{widget.Width(), widget.Height()};
    const float before = isHorizontal ? -low.x : high.y - view->Height(), behind = isHorizontal ? high.x - view->Width() : -low.y;
    if (before > -margin) SetOffset(std::max(_offset - before - margin, 0.0f));
    else if (behind > -margin) SetOffset(std::min(_offset + behind + margin, Range()));
}

bool ScrollView::IsFlying() const { return !_isDragged && std::abs(_speed) > Flying; }

bool ScrollView::WantsDrag(Vec2 direction) const {
    if (Range() <= 0) return false;
    return isHorizontal ? std::abs(direction.x) > std::abs(direction.y) : std::abs(direction.y) > std::abs(direction.x);
}

namespace {
/// Returns the finger's position along the list, in the list's own units, since the list may be shown enlarged.
float Along(const ScrollView& view, Vec2 point) {
    const auto* widget = view.Get<Widget>();
    const Vec2 local = widget ? widget->CanvasTransform().Inverse() * point : point;
    return view.isHorizontal ? -local.x : local.y;
}
}

void ScrollView::OnPointerDown(Vec2 point) {
    _last = Along(*this, point);
    _speed = 0;
}

void ScrollView::OnPointerDrag(Vec2 point) {
    if (Range() <= 0) return;
    const float position = Along(*this, point), moved = position - _last;
    if (!_isDragged && moved != 0) {
        _isDragged = true;
        onBeginDrag();
    }
    _last = position;
    _offset += _offset < 0 || _offset > Range() ? moved * Resistance : moved;
    if (Time::RealDelta() > 0) _speed = moved / Time::RealDelta();
}

void ScrollView::OnPointerUp(Vec2, bool) { _isDragged = false; }

void ScrollView::OnDisabled() {
    _isDragged = false;
    _speed = 0;
}

void ScrollView::OnFrame() {
    const auto* widget = Get<Widget>();
    if (widget && Input::Wheel() != 0 && Pointers::IsOver(*widget)) SetOffset(std::clamp(_offset - Input::Wheel() * Notch, 0.0f, Range()));
    const float time = Time::RealDelta();
    if (_isDragged) {
        _speed *= std::exp(-12 * time); // if the finger rests before it is lifted, the list doesn't keep scrolling
        return;
    }
    const float end = std::clamp(_offset, 0.0f, Range());
    if (_offset != end) { // glide back to the end
        _speed = 0;
        _offset = std::abs(_offset - end) < 0.5f ? end : end + (_offset - end) * std::exp(-14 * time);
    } else if (_speed != 0) {
        _offset += _speed * time;
        _speed = std::abs(_speed) < 10 ? 0 : _speed * std::exp(-5 * time);
    }
}

float ScrollBar::Value() const {
    const float range = _view ? _view->Range() : 0;
    return range > 0 ? Clamp01(_view->Offset() / range) : 0;
}

void ScrollBar::SetValue(float value) {
    if (_view) _view->SetOffset(Clamp01(value) * _view->Range());
}

void ScrollBar::OnPointerDrag(Vec2 point) {
    const auto* widget = Get<Widget>();
    if (!widget || !_view || widget->Width() <= 0) return;
    const Vec2 local = widget->CanvasTransform().Inverse() * point;
    SetValue(_view->isHorizontal ? local.x / widget->Width() : 1 - local.y / widget->Height());
}

void ScrollBar::OnFrame() {
    SceneObject* object = Object().Find("Handle");
    auto* handle = object ? object->Get<Widget>() : nullptr;
    const auto *track = Get<Widget>(), *window = _view ? _view->Get<Widget>() : nullptr;
    if (!handle || !track || !window) return;
    const float length = _view->isHorizontal ? track->Width() : track->Height(), seen = _view->isHorizontal ? window->Width() : window->Height();
    const float own = seen > 0 ? std::max(length * seen / (seen + _view->Range()), 24.0f) : length, at = (length - own) * Value();
    handle->anchor = Anchor::TL;
    handle->offset = _view->isHorizontal ? Vec2{at, 0} : Vec2{0, at};
    handle->size = _view->isHorizontal ? Vec2{own, track->Height()} : Vec2{track->Width(), own};
}
