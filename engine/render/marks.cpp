#include "engine/render/marks.h"

#include "engine/render/render_list.h"

COMPONENT(GroundMark)
COMPONENT(Trail)
COMPONENT(LineRenderer)

void GroundMark::OnEnabled() { RenderList::Get().groundMarks.push_back(this); }
void GroundMark::OnDisabled() { std::erase(RenderList::Get().groundMarks, this); }

bool GroundMark::GetAnimated(AnimatedProperty property, Color& value) const {
    if (property == AnimatedProperty::Color) value = color;
    else if (property == AnimatedProperty::Opacity) value = {color.a, 0, 0, 0};
    else if (property == AnimatedProperty::Size) value = {radius, 0, 0, 0};
    else return false;
    return true;
}

bool GroundMark::SetAnimated(AnimatedProperty property, const Color& value) {
    if (property == AnimatedProperty::Color) color = value;
    else if (property == AnimatedProperty::Opacity) color.a = value.r;
    else if (property == AnimatedProperty::Size) radius = value.r;
    else return false;
    return true;
}

void Trail::OnEnabled() {
    _count = 0;
    RenderList::Get().trails.push_back(this);
}
void Trail::OnDisabled() { std::erase(RenderList::Get().trails, this); }

void Trail::OnLateFrame() {
    const Vec3 place = GetTransform().Position();
    if (_count > 0 && Distance(_points[_count - 1].position, place) < length / Capacity) return;
    if (!isEmitting && (_count == 0 || _points[_count - 1].cut)) return;
    if (_count == Capacity) std::copy(_points + 1, _points + _count--, _points);
    _points[_count++] = {place, !isEmitting};
}

void LineRenderer::OnEnabled() { RenderList::Get().lines.push_back(this); }
void LineRenderer::OnDisabled() { std::erase(RenderList::Get().lines, this); }
