#include "engine/ui/canvas.h"

#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/ui/canvas_roles.h"
#include "engine/ui/controls.h"
#include "engine/ui/focus.h"
#include "engine/ui/painter.h"
#include "engine/ui/pointers.h"
#include "engine/ui/scroll.h"
#include "engine/ui/visuals.h"

#include <algorithm>
#include <cmath>

COMPONENT(Canvas)

namespace {
std::vector<Canvas*>& Canvases() {
    static auto& canvases = *new std::vector<Canvas*>();
    return canvases;
}

/// Visits the root canvases in drawing order. A canvas below another one isn't a root.
template<class Visit> void ForEachRoot(Visit&& visit) {
    for (const Canvas* canvas : Canvases())
        if (const SceneObject* parent = canvas->Object().Parent(); !parent || !parent->GetInParents<Canvas>()) visit(const_cast<Canvas&>(*canvas));
}

Painter& ThePainter() {
    static Painter& painter = *new Painter();
    return painter;
}

/// A widget to be drawn. Each layout rebuilds the list, lowest widget first; it is valid until the frame ends.
struct DrawItem {
    int order;
    uint32_t index; // in layout order
    const Widget* widget;
    Painter::Clip clip;
    float growth;
};
std::vector<DrawItem> drawItems;

struct Notch {
    float left = 0, right = 0; // pixels
    float Width() const { return left + right; }
} notch;

constexpr Vec2 Fingertip{96, 88}; // canvas units; the touch area of a button is at least this large

/// Finds the topmost widget that takes a touch at `point`: the one with the highest order, or the last one if several have the same
/// order.
struct Search {
    Vec2 point;
    Widget* found = nullptr;
    int foundOrder = INT32_MIN;
    bool isButton = false;

    void Below(Transform& parent, int order, bool touchable) {
        for (int i = 0; i < parent.ChildCount(); ++i) {
            SceneObject& child = parent.Child(i).Object();
            if (!child.IsActive()) continue;
            const CanvasRoles roles(child);
            Widget* widget = roles.widget;
            if (widget && widget->ShownOpacity() <= 0) continue; // invisible widgets take no touches; one that fades in takes them immediately
            const int own = roles.canvas ? roles.canvas->order : order + (widget ? widget->lift : 0);
            const bool takes = touchable && (!roles.opacity || roles.opacity->isTouchable);
            if (widget && takes && own >= foundOrder && (widget->isTouchable || roles.takesPointer) && Touches(*widget, roles.takesPointer)) {
                found = widget;
                foundOrder = own;
                isButton = roles.takesPointer;
            }
            if (!widget || !roles.mask || widget->Contains(point)) Below(child.GetTransform(), own, takes);
        }
    }

    bool Touches(const Widget& widget, bool takesPointer) const {
        if (widget.Contains(point)) return true;
        const Vec2 slack{std::max(0.0f, Fingertip.x - widget.Width()), std::max(0.0f, Fingertip.y - widget.Height())};
        if (!takesPointer || slack == Vec2{} || widget.Width() <= 0 || !widget.Contains(point, slack)) return false;
        return !isButton || widget.GetTransform().IsChildOf(found->GetTransform()); // a near miss can't take another button's touch
    }
};
}

/// Values that a widget inherits from its parents during layout.
struct Canvas::LayoutContext {
    Affine transform;
    float growth; // factor by which the parents are enlarged, without animations
    float width, height;
    float coveredLeft, coveredRight; // canvas units that a notch covers at each side
    float opacity;
    int order;
    Color contentColor;
    Painter::Clip clip;
    bool isGroup;
    const CanvasRoles* roles; // the parent object's components
};

void Canvas::OnEnabled() {
    static const bool joined = [] {
        Input::Touches(); // lets Input register its callback first
        Frame::AddCallback(Frame::Stage::Input, Pointers::Update);
        Frame::AddCallback(Frame::Stage::Layout, LayoutNow);
        Frame::AddCallback(Frame::Stage::Paint, [] {
            if (Renderer::IsRunning() && Paint().HasChanged()) Renderer::RequestRedraw();
        });
        Renderer::onOverlay().AddForever([] { SendPaint(ThePainter()); });
        return true;
    }();
    (void)joined;
    Canvases().push_back(this);
}

void Canvas::OnDisabled() { std::erase(Canvases(), this); }

float Canvas::Scale() { return std::min(float(Renderer::Height()) / 1080, (float(Renderer::Width()) - notch.Width()) / 1920); }

void Canvas::SetNotch(float left, float right) {
    const float most = float(Renderer::Width()) / 4;
    notch = {std::clamp(left, 0.0f, most), std::clamp(right, 0.0f, most)};
}

Widget* Canvas::WidgetAt(Vec2 point) {
    const Vec2 pixels = point * Scale();
    if (pixels.x < 0 || pixels.y < 0 || pixels.x > float(Renderer::Width()) || pixels.y > float(Renderer::Height())) return nullptr;
    Search search{point};
    ForEachRoot([&](Canvas& canvas) { search.Below(canvas.GetTransform(), canvas.order, true); });
    return search.found;
}

void Canvas::LayoutNow() {
    auto& all = Canvases();
    if (!std::ranges::is_sorted(all, {}, &Canvas::order)) std::ranges::stable_sort(all, {}, &Canvas::order);
    static uint32_t pass = 0;
    Widget::_pass = ++pass ? pass : ++pass;
    drawItems.clear();
    const float scale = Scale();
    const Painter::Clip picture{0, 0, int16_t(Renderer::Width()), int16_t(Renderer::Height())};
    ForEachRoot([&](Canvas& canvas) {
        canvas._width = float(Renderer::Width()) / scale;
        canvas._height = float(Renderer::Height()) / scale;
        const CanvasRoles roles(canvas.Object());
        LayOut(canvas.GetTransform(), {{},
                                       1,
                                       canvas._width,
                                       canvas._height,
                                       notch.left / scale,
                                       notch.right / scale,
                                       1,
                                       canvas.order,
                                       Color::Hex(0xFFF0D2),
                                       picture,
                                       false,
                                       &roles});
    });
    Widget::_pass = 0;
    const auto below = [](const DrawItem& a, const DrawItem& b) { return a.order != b.order ? a.order < b.order : a.index < b.index; };
    if (!std::ranges::is_sorted(drawItems, below)) std::ranges::sort(drawItems, below);
}

void Canvas::LayOut(Transform& parent, const LayoutContext& outer) {
    const CanvasRoles& parentRoles = *outer.roles;
    const float covered = outer.coveredLeft + outer.coveredRight;
    if (parentRoles.group && parentRoles.group->IsEnabled()) parentRoles.group->Arrange(outer.width - covered, outer.height, true);
    if (parentRoles.scroll) parentRoles.scroll->_covered = covered;
    const Widget* content = parentRoles.scroll ? parentRoles.scroll->Content() : nullptr;
    for (int i = 0; i < parent.ChildCount(); ++i) {
        Transform& child = parent.Child(i);
        if (!child.Object().ActiveSelf()) continue;
        const CanvasRoles roles(child.Object());
        LayoutContext inner = outer;
        inner.isGroup = roles.group;
        inner.roles = &roles;
        if (roles.opacity) inner.opacity *= roles.opacity->opacity;
        if (roles.button) inner.opacity *= roles.button->OpacityFactor();
        if (roles.canvas) inner.order = roles.canvas->order;
        if (!roles.widget) {
            const Vec3 shift = child.LocalPosition();
            inner.transform = outer.transform * Affine{1, 0, 0, 1, shift.x, shift.y};
        } else if (roles.widget == content) {
            LayoutContext scrolled = outer;
            const float offset = parentRoles.scroll->Offset();
            scrolled.transform =
                outer.transform * (parentRoles.scroll->isHorizontal ? Affine{1, 0, 0, 1, -offset, 0} : Affine{1, 0, 0, 1, 0, offset});
            LayoutWidget(*roles.widget, roles, scrolled, inner);
        } else {
            LayoutWidget(*roles.widget, roles, outer, inner);
        }
        LayOut(child, inner);
    }
}

namespace {
/// How a widget is anchored along one axis: at the low end, in the center, at the high end, or stretched between both ends.
enum class Hold { Low, Middle, High, Both };

Hold Across(Anchor anchor) {
    using enum Anchor;
    if (anchor == TL || anchor == L || anchor == BL || anchor == FillLeft) return Hold::Low;
    if (anchor == TR || anchor == R || anchor == BR || anchor == FillRight) return Hold::High;
    return anchor == TC || anchor == C || anchor == BC ? Hold::Middle : Hold::Both;
}

Hold Upwards(Anchor anchor) {
    using enum Anchor;
    if (anchor == TL || anchor == TC || anchor == TR || anchor == FillTop) return Hold::High;
    if (anchor == BL || anchor == BC || anchor == BR || anchor == FillBottom) return Hold::Low;
    return anchor == L || anchor == C || anchor == R || anchor == FillMiddle ? Hold::Middle : Hold::Both;
}

/// Returns where a widget starts within `room` units. Sets `length` if the widget is stretched.
float Begin(Hold hold, float room, float offset, float& length) {
    switch (hold) {
    case Hold::Low: return offset;
    case Hold::Middle: return (room - length) / 2 + offset;
    case Hold::High: return room - length - offset;
    default: length = room - 2 * offset; return offset;
    }
}

/// Returns the factor by which the widget is enlarged: above 1 only in portrait windows.
float Growth(const Widget& widget, Hold across, float width, float room, float height) {
    constexpr float Margin = 60; // units kept free at both sides; a stretched widget has its own margin
    const float fitting = across == Hold::Both ? widget.grows : (room - 2 * Margin) / width;
    return std::max(1.0f, std::min({widget.grows, fitting, height / 1920}));
}
}

void Canvas::LayoutWidget(Widget& widget, const CanvasRoles& roles, const LayoutContext& outer, LayoutContext& inner) {
    if (!outer.isGroup) widget._groupSize = {-1, -1};
    const Hold across = Across(widget.anchor);
    const bool isBackdrop = across == Hold::Both && widget.offset.x <= 0, isClear = across != Hold::Middle && !isBackdrop;
    const float left = isClear ? outer.coveredLeft : 0, room = outer.width - (isClear ? left + outer.coveredRight : 0);
    Vec2 size = widget._groupSize.x >= 0 ? widget._groupSize : widget.size;
    if (widget._groupSize.x < 0 && roles.group && (roles.group->fitsWidth || roles.group->fitsHeight))
        size = widget.PreferredSize(across == Hold::Both ? room - 2 * widget.offset.x : size.x);
    const float growth = widget.grows > 1 ? Growth(widget, across, size.x, room, float(Renderer::Height()) / Scale()) : 1;
    Vec2 shown = size * growth;
    const float x = left + Begin(across, room, widget.offset.x, shown.x), y = Begin(Upwards(widget.anchor), outer.height, widget.offset.y, shown.y);
    size = shown * (1 / growth); // updated, since the size of a stretched widget is only known now

    const Transform& transform = widget.GetTransform();
    const Vec3 shift = transform.LocalPosition(), scale = transform.LocalScale() * (growth * widget._enlarged);
    const Quat turn = transform.LocalRotation();
    const float angle = turn.z == 0 ? 0 : 2 * std::atan2(turn.z, turn.w), c = angle == 0 ? 1 : std::cos(angle), s = angle == 0 ? 0 : std::sin(angle);
    const Affine about{c * scale.x, s * scale.x, -s * scale.y, c * scale.y, x + shown.x / 2 + shift.x, y + shown.y / 2 + shift.y};
    widget._width = size.x;
    widget._height = size.y;
    widget._canvasTransform = outer.transform * about * Affine{1, 0, 0, 1, -size.x / 2, -size.y / 2};
    widget._shownOpacity = inner.opacity * widget.opacity;
    widget._inheritedColor = outer.contentColor;

    inner.transform = widget._canvasTransform * Affine{1, 0, 0, 1, 0, -widget.PressOffset()};
    inner.growth = outer.growth * growth * widget._enlarged;
    inner.width = size.x;
    inner.height = size.y;
    inner.coveredLeft = isBackdrop && outer.coveredLeft > 0 ? outer.coveredLeft - widget.offset.x : 0;
    inner.coveredRight = isBackdrop && outer.coveredRight > 0 ? outer.coveredRight - widget.offset.x : 0;
    inner.opacity = widget._shownOpacity;
    inner.order += widget.lift;
    if (const Color* contentColor = widget.ContentColor()) inner.contentColor = *contentColor;

    // Parts outside the widget, such as a badge or the lip below a `Box`, may be visible when the widget itself isn't.
    constexpr float Overhang = 100;
    const float pixels = Scale();
    const Affine toPixels = Affine{pixels, 0, 0, pixels, 0, 0} * widget._canvasTransform;
    const Painter::Clip seen = Painter::Cut(toPixels, {-Overhang, -Overhang, size.x + 2 * Overhang, size.y + 2 * Overhang}, outer.clip);
    if (widget.IsEnabled() && widget._shownOpacity > 0.001f && seen[0] < seen[2] && seen[1] < seen[3])
        drawItems.push_back({inner.order, uint32_t(drawItems.size()), &widget, outer.clip, inner.growth});
    if (roles.mask) inner.clip = Painter::Cut(toPixels, {0, 0, size.x, size.y}, outer.clip);
}

const Painter& Canvas::Paint() {
    Painter& painter = ThePainter();
    const auto paint = [&painter] {
        painter.Begin(Scale());
        const SceneObject* focus = Focus::Get();
        const Widget* surrounded = focus ? focus->GetInParents<Widget>() : nullptr;
        if (focus && !surrounded) Focus::Paint(painter);
        for (const DrawItem& item : drawItems) {
            painter.SetTransform(item.widget->_canvasTransform, item.widget->_shownOpacity, item.clip, item.growth);
            item.widget->Paint(painter);
            if (item.widget == surrounded) Focus::Paint(painter); // drawn now, so that the widget's badges stay visible above the highlight
        }
    };
    paint();
    if (Fonts::AreFull()) paint(); // the glyph atlas was full: painting again starts with an empty one
    return painter;
}
