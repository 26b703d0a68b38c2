#include "engine/ui/widget.h"

#include <algorithm>

COMPONENT(Widget)
INTERFACE(Group)
COMPONENT(Row)
COMPONENT(Column)
COMPONENT(Grid)

Affine Affine::Inverse() const {
    const float determinant = a * d - b * c;
    if (std::abs(determinant) < 1e-12f) return {0, 0, 0, 0, 1e9f, 1e9f}; // flat: nothing lies in it
    Affine inverse{d / determinant, -b / determinant, -c / determinant, a / determinant, 0, 0};
    const Vec2 shift = inverse * Vec2{x, y};
    inverse.x = -shift.x;
    inverse.y = -shift.y;
    return inverse;
}

bool Widget::Contains(Vec2 point) const {
    const Vec2 local = _place.Inverse() * point;
    return local.x >= 0 && local.y >= 0 && local.x <= _width && local.y <= _height;
}

Vec2 Widget::PreferredSize(float width) const {
    const Group* group = Get<Group>();
    if (!group || (!group->fitsWidth && !group->fitsHeight)) return size;
    const Vec2 room = group->Arrange(group->fitsWidth ? 0 : width > 0 ? width : size.x, 0, false);
    return {group->fitsWidth ? room.x : size.x, group->fitsHeight ? room.y : size.y};
}

bool Widget::GetAnimated(AnimatedProperty property, Color& value) const {
    switch (property) {
    case AnimatedProperty::Opacity: value = {opacity, 0, 0, 0}; return true;
    case AnimatedProperty::Size: value = {size.x, size.y, 0, 0}; return true;
    default: return false;
    }
}

bool Widget::SetAnimated(AnimatedProperty property, const Color& value) {
    switch (property) {
    case AnimatedProperty::Opacity: opacity = value.r; return true;
    case AnimatedProperty::Size: size = {value.r, value.g}; return true;
    default: return false;
    }
}

std::vector<Widget*> Group::Children() const {
    std::vector<Widget*> children;
    for (int i = 0; i < GetTransform().ChildCount(); ++i) {
        SceneObject& child = GetTransform().Child(i).Object();
        if (!child.ActiveSelf()) continue;
        if (auto* widget = child.Get<Widget>()) children.push_back(widget);
    }
    return children;
}

void Group::Put(Widget& child, float x, float y, float width, float height) {
    child.anchor = Anchor::BL;
    child.offset = {x, y};
    child._width = width;
    child._height = height;
    child.size = {width, height};
}

Vec2 Row::Arrange(float width, float height, bool place) const {
    const auto children = Children();
    float wide = 0, high = 0;
    std::vector<Vec2> sizes;
    for (const Widget* child : children) {
        sizes.push_back(child->PreferredSize(0));
        wide += sizes.back().x;
        high = std::max(high, sizes.back().y);
    }
    if (!children.empty()) wide += gap * float(children.size() - 1);
    const Vec2 room{wide + 2 * margin.x, high + 2 * margin.y};
    if (!place) return room;
    const float left = width - room.x, stretch = align == 2 && !children.empty() ? left / float(children.size()) : 0;
    float x = margin.x + (align == 0 ? left / 2 : align == 1 ? left : 0);
    for (size_t i = 0; i < children.size(); ++i) {
        const float w = sizes[i].x + stretch, h = align == 2 ? height - 2 * margin.y : sizes[i].y;
        Put(*children[i], x, (height - h) / 2, w, h);
        x += w + gap;
    }
    return room;
}

Vec2 Column::Arrange(float width, float height, bool place) const {
    const auto children = Children();
    float wide = 0, high = 0;
    std::vector<Vec2> sizes;
    for (const Widget* child : children) {
        sizes.push_back(child->PreferredSize(std::max(0.0f, width - 2 * margin.x)));
        wide = std::max(wide, sizes.back().x);
        high += sizes.back().y;
    }
    if (!children.empty()) high += gap * float(children.size() - 1);
    const Vec2 room{wide + 2 * margin.x, high + 2 * margin.y};
    if (!place) return room;
    float y = height - margin.y;
    for (size_t i = 0; i < children.size(); ++i) {
        const float w = align == 2 ? width - 2 * margin.x : sizes[i].x, left = width - 2 * margin.x - w;
        y -= sizes[i].y;
        Put(*children[i], margin.x + (align == 0 ? left / 2 : align == 1 ? left : 0), y, w, sizes[i].y);
        y -= gap;
    }
    return room;
}

Vec2 Grid::Arrange(float width, float height, bool place) const {
    const auto children = Children();
    const int fit = std::max(1, int((width - 2 * margin.x + gap) / (cell.x + gap) + 0.001f)), across = columns > 0 ? columns : fit;
    const int rows = (int(children.size()) + across - 1) / across, used = std::min(across, int(children.size()));
    const Vec2 room{2 * margin.x + float(std::max(used, 1)) * (cell.x + gap) - gap, 2 * margin.y + float(std::max(rows, 1)) * (cell.y + gap) - gap};
    if (place)
        for (int i = 0; i < int(children.size()); ++i)
            Put(*children[size_t(i)], margin.x + float(i % across) * (cell.x + gap), height - margin.y - cell.y - float(i / across) * (cell.y + gap), cell.x, cell.y);
    return room;
}
