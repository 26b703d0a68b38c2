#include "engine/ui/canvas.h"

#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/ui/controls.h"
#include "engine/ui/painter.h"
#include "engine/ui/pointers.h"
#include "engine/ui/visuals.h"

#include <algorithm>

COMPONENT(Canvas)

namespace {
std::vector<Canvas*> canvases;

std::vector<Canvas*>& Sorted() {
    std::ranges::stable_sort(canvases, {}, &Canvas::order);
    return canvases;
}

/// The topmost touchable widget of a branch. Later and lifted ones lie above.
struct Hit {
    Vec2 point;
    Widget* found = nullptr;
    int lift = 0;

    void Search(Transform& parent, int lifted, bool touchable) {
        for (int i = 0; i < parent.ChildCount(); ++i) {
            SceneObject& child = parent.Child(i).Object();
            if (!child.IsActive()) continue;
            auto* widget = child.Get<Widget>();
            if (widget && widget->ShownOpacity() < 0.01f) continue; // what can't be seen can't be pressed
            const int own = lifted + (widget ? widget->lift : 0);
            bool takes = touchable;
            if (const auto* group = child.Get<OpacityGroup>()) takes = takes && group->isTouchable;
            if (widget && takes && own >= lift && widget->Contains(point) && (widget->isTouchable || child.Get<PointerTarget>())) {
                found = widget;
                lift = own;
            }
            if (widget && child.Get<Mask>() && !widget->Contains(point)) continue;
            Search(child.GetTransform(), own, takes);
        }
    }
};
}

void Canvas::OnEnabled() {
    static const bool joined = [] {
        Frame::On(Frame::Stage::Layout, LayoutAll);
        Frame::On(Frame::Stage::BeforeFrame, Pointers::Update);
        Renderer::onOverlay().AddForever(PaintAll);
        return true;
    }();
    (void)joined;
    canvases.push_back(this);
}

void Canvas::OnDisabled() { std::erase(canvases, this); }

float Canvas::Scale() {
    const float width = float(Renderer::Width()), height = float(Renderer::Height());
    return std::min(height / 1080, width / 1920);
}

Widget* Canvas::WidgetAt(Vec2 point) {
    auto& all = Sorted();
    for (auto canvas = all.rbegin(); canvas != all.rend(); ++canvas) {
        Hit hit{point};
        hit.Search((*canvas)->GetTransform(), 0, true);
        if (hit.found) return hit.found;
    }
    return nullptr;
}

void Canvas::LayoutNow() { LayoutAll(); }

void Canvas::LayoutAll() {
    const float scale = Scale();
    for (size_t i = 0; i < canvases.size(); ++i) {
        Canvas& canvas = *canvases[i];
        canvas._width = float(Renderer::Width()) / scale;
        canvas._height = float(Renderer::Height()) / scale;
        LayoutBelow(canvas.GetTransform(), {}, canvas._width, canvas._height, 1);
    }
}

void Canvas::LayoutBelow(Transform& parent, const Affine& place, float width, float height, float opacity) {
    if (const Group* group = parent.Object().Get<Group>()) group->Arrange(width, height, true);
    for (int i = 0; i < parent.ChildCount(); ++i) {
        Transform& child = parent.Child(i);
        if (!child.Object().ActiveSelf()) continue;
        const OpacityGroup* group = child.Object().Get<OpacityGroup>();
        const float shown = opacity * (group ? group->opacity : 1);
        Widget* widget = child.Object().Get<Widget>();
        if (!widget) {
            const Vec3 shift = child.LocalPosition();
            LayoutBelow(child, place * Affine{1, 0, 0, 1, shift.x, shift.y}, width, height, shown);
            continue;
        }
        float w = widget->size.x, h = widget->size.y;
        if (const Group* own = child.Object().Get<Group>(); own && (own->fitsWidth || own->fitsHeight)) {
            const Vec2 wish = widget->PreferredSize(w);
            w = wish.x;
            h = wish.y;
        }
        const Vec2 o = widget->offset;
        float x = 0, y = 0;
        const Anchor anchor = widget->anchor;
        using enum Anchor;
        // Across
        if (anchor == TL || anchor == L || anchor == BL || anchor == FillLeft) x = o.x;
        else if (anchor == TR || anchor == R || anchor == BR || anchor == FillRight) x = width - w - o.x;
        else if (anchor == TC || anchor == C || anchor == BC) x = (width - w) / 2 + o.x;
        else {
            x = o.x;
            w = width - 2 * o.x;
        }
        // And down
        if (anchor == TL || anchor == TC || anchor == TR || anchor == FillTop) y = height - h - o.y;
        else if (anchor == BL || anchor == BC || anchor == BR || anchor == FillBottom) y = o.y;
        else if (anchor == L || anchor == C || anchor == R || anchor == FillMiddle) y = (height - h) / 2 + o.y;
        else {
            y = o.y;
            h = height - 2 * o.y;
        }
        LayoutWidget(*widget, place, x, y, w, h, shown);
    }
}

void Canvas::LayoutWidget(Widget& widget, const Affine& parent, float x, float y, float width, float height, float opacity) {
    const Transform& transform = widget.GetTransform();
    const Vec3 shift = transform.LocalPosition(), scale = transform.LocalScale();
    const Quat turn = transform.LocalRotation();
    const float angle = 2 * std::atan2(turn.z, turn.w), c = std::cos(angle), s = std::sin(angle);
    const Affine about{c * scale.x, s * scale.x, -s * scale.y, c * scale.y, x + width / 2 + shift.x, y + height / 2 + shift.y};
    widget._width = width;
    widget._height = height;
    widget._place = parent * about * Affine{1, 0, 0, 1, -width / 2, -height / 2};
    widget._shownOpacity = opacity * widget.opacity;
    Affine inner = widget._place;
    float innerHeight = height;
    if (const auto* scroll = widget.Get<ScrollView>()) inner = inner * scroll->ContentPlace(innerHeight);
    LayoutBelow(widget.GetTransform(), inner, width, height, widget._shownOpacity);
}

void Canvas::PaintAll() {
    static Painter& painter = *new Painter();
    painter.Begin(Scale());
    for (Canvas* canvas : Sorted()) PaintBelow(canvas->GetTransform(), painter);
    SendPaint(painter);
}

void Canvas::PaintBelow(Transform& parent, Painter& painter) {
    // Lifted branches are painted after the others, lowest first.
    int passes = 1, next = 0, lift = 0;
    for (int pass = 0; pass < passes; ++pass, lift = next) {
        next = INT32_MAX;
        for (int i = 0; i < parent.ChildCount(); ++i) {
            SceneObject& child = parent.Child(i).Object();
            if (!child.IsActive()) continue;
            Widget* widget = child.Get<Widget>();
            const int own = widget ? widget->lift : 0;
            if (own > lift) next = std::min(next, own);
            if (own != lift && !(pass == 0 && own < 0)) continue;
            if (widget && widget->_shownOpacity <= 0.001f) continue;
            bool clips = false;
            if (widget) {
                painter.SetPlace(widget->_place, widget->_shownOpacity);
                widget->Paint(painter);
                if ((clips = child.Get<Mask>())) painter.PushClip({0, 0, widget->_width, widget->_height});
            }
            PaintBelow(child.GetTransform(), painter);
            if (clips) painter.PopClip();
        }
        if (next != INT32_MAX) ++passes;
    }
}
