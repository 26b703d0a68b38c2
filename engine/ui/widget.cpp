#include "engine/ui/widget.h"

#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_roles.h"

#include <algorithm>

COMPONENT(Widget)
INTERFACE(Group)
COMPONENT(Row)
COMPONENT(Column)
COMPONENT(Grid)

Affine Affine::Inverse() const {
    const float determinant = a * d - b * c;
    if (std::abs(determinant) < 1e-12f) return {0, 0, 0, 0, 1e9f, 1e9f}; // scaled to nothing: no point is inside
    Affine inverse{d / determinant, -b / determinant, -c / determinant, a / determinant, 0, 0};
    const Vec2 shift = inverse * Vec2{x, y};
    inverse.x = -shift.x;
    inverse.y = -shift.y;
    return inverse;
}

bool Widget::Contains(Vec2 point, Vec2 slack) const {
    const Vec2 fromCenter = _canvasTransform.Inverse() * point - Vec2{_width / 2, _height / 2};
    return std::abs(fromCenter.x) <= (_width + slack.x) / 2 && std::abs(fromCenter.y) <= (_height + slack.y) / 2;
}

bool Widget::IsInteractableInHierarchy() const {
    for (const SceneObject* object = &Object(); object; object = object->Parent())
        if (const Widget* widget = CanvasRoles(*object).widget; widget && !widget->isInteractable) return false;
    return true;
}

void Widget::MoveTo(Vec2 point) {
    const SceneObject* above = Object().Parent();
    const auto* around = above ? above->GetInParents<Widget>() : nullptr;
    anchor = Anchor::C;
    offset = around ? around->_canvasTransform.Inverse() * point - Vec2{around->_width, around->_height} / 2
                    : point - Canvas::FromPixels({float(Renderer::Width()), float(Renderer::Height())}) / 2;
}

Vec2 Widget::PreferredSize(float width) const {
    if (_pass != 0 && _preferred.pass == _pass && _preferred.width == width) return _preferred.size;
    const Vec2 measured = Measure(width);
    _preferred = {{std::max(measured.x, minSize.x), std::max(measured.y, minSize.y)}, width, _pass};
    return _preferred.size;
}

Vec2 Widget::Measure(float width) const {
    const Group* group = CanvasRoles(Object()).group;
    if (!group || (!group->fitsWidth && !group->fitsHeight)) return size;
    const Vec2 room = group->Arrange(group->fitsWidth ? 0 : width > 0 ? width : size.x, 0, false);
    return {group->fitsWidth ? room.x : size.x, group->fitsHeight ? room.y : size.y};
}

bool Widget::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Opacity: return value.Take(opacity);
    case AnimatedProperty::Size: return value.Take(size);
    case AnimatedProperty::Touchable: return !CanvasRoles(Object()).opacity && value.Take(isTouchable); // an OpacityGroup has priority
    case AnimatedProperty::Interactable: return !CanvasRoles(Object()).button && value.Take(isInteractable);
    default: return false;
    }
}

Group::Totals Group::AddUp(float Vec2::*along, float Vec2::*across, float width) const {
    Totals all;
    ForEachWidget(Object(), [&](const Widget& child) {
        const Vec2 measured = child.PreferredSize(width);
        all.along += measured.*along + (all.count++ > 0 ? gap : 0);
        all.across = std::max(all.across, measured.*across);
        all.stretch += child.stretch;
    });
    return all;
}

void Group::Put(Widget& child, float x, float y, Vec2 size) {
    child.anchor = Anchor::TL;
    child.offset = {x, y};
    child._groupSize = size;
}

Vec2 Row::Arrange(float width, float height, bool place) const {
    const Totals all = AddUp(&Vec2::x, &Vec2::y, 0);
    const Vec2 room{all.along + 2 * margin.x, all.across + 2 * margin.y};
    if (!place || all.count == 0) return room;
    const float left = width - room.x, each = all.stretch == 0 && align == 2 ? left / float(all.count) : 0;
    float x = margin.x + (all.stretch > 0 ? 0 : align == 0 ? left / 2 : align == 1 ? left : 0);
    ForEachWidget(Object(), [&](Widget& child) {
        Vec2 size = child.PreferredSize(0);
        size.x = std::max(child.minSize.x, size.x + each + (all.stretch > 0 ? left * child.stretch / all.stretch : 0));
        if (align == 2) size.y = height - 2 * margin.y;
        Put(child, x, (height - size.y) / 2, size);
        x += size.x + gap;
    });
    return room;
}

Vec2 Column::Arrange(float width, float height, bool place) const {
    const float inside = std::max(0.0f, width - 2 * margin.x);
    const Totals all = AddUp(&Vec2::y, &Vec2::x, inside);
    const Vec2 room{all.across + 2 * margin.x, all.along + 2 * margin.y};
    if (!place) return room;
    const float left = height - room.y;
    float y = margin.y;
    ForEachWidget(Object(), [&](Widget& child) {
        Vec2 size = child.PreferredSize(inside);
        if (all.stretch > 0) size.y = std::max(child.minSize.y, size.y + left * child.stretch / all.stretch);
        if (align == 2) size.x = inside;
        Put(child, margin.x + (align == 0 ? (inside - size.x) / 2 : align == 1 ? inside - size.x : 0), y, size);
        y += size.y + gap;
    });
    return room;
}

Vec2 Grid::Arrange(float width, float height, bool place) const {
    (void)height;
    int count = 0;
    ForEachWidget(Object(), [&](const Widget&) { ++count; });
    const int fit = std::max(1, int((width - 2 * margin.x + gap) / (cell.x + gap) + 0.001f)), across = columns > 0 ? columns : fit;
    const int rows = (count + across - 1) / across, used = std::min(across, count);
    if (place) {
        int i = 0;
        ForEachWidget(Object(), [&](Widget& child) {
            Put(child, margin.x + float(i % across) * (cell.x + gap), margin.y + float(i / across) * (cell.y + gap), cell);
            ++i;
        });
    }
    return {2 * margin.x + float(std::max(used, 1)) * (cell.x + gap) - gap, 2 * margin.y + float(std::max(rows, 1)) * (cell.y + gap) - gap};
}
