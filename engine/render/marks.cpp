#include "engine/render/marks.h"

#include "engine/render/render_list.h"
#include "engine/scene/time.h"

#include <algorithm>

COMPONENT(GroundMark)
COMPONENT(Trail)
COMPONENT(LineRenderer)

void GroundMark::OnEnabled() { RenderList::Get().groundMarks.push_back(this); }
void GroundMark::OnDisabled() { std::erase(RenderList::Get().groundMarks, this); }

bool GroundMark::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Color: return value.Take(color);
    case AnimatedProperty::Opacity: return value.Take(color.a);
    case AnimatedProperty::Size: return value.Take(radius);
    default: return false;
    }
}

void Trail::OnEnabled() {
    _count = 0;
    RenderList::Get().trails.push_back(this);
}
void Trail::OnDisabled() { std::erase(RenderList::Get().trails, this); }

void Trail::OnLateFrame() {
    constexpr float Fastest = 60; // units a second; in a long frame a bullet flies further than its trail is long
    const Vec3 place = GetTransform().Position();
    const float way = _count > 0 ? Distance(_points[_count - 1].position, place) : length;
    if (way < length / Capacity) return;
    if (_count > 0 && way > std::max(length, Fastest * Time::Delta())) _points[_count - 1].cut = true; // it was put elsewhere
    if (!isEmitting && (_count == 0 || _points[_count - 1].cut)) return;
    if (_count == Capacity) std::copy(_points + 1, _points + _count--, _points);
    _points[_count++] = {place, !isEmitting};
}

void LineRenderer::OnEnabled() { RenderList::Get().lines.push_back(this); }
void LineRenderer::OnDisabled() { std::erase(RenderList::Get().lines, this); }
