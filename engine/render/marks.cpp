#include "engine/render/marks.h"

#include "engine/render/camera.h"
#include "engine/render/render_list.h"
#include "engine/scene/time.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

COMPONENT(GroundMark)
COMPONENT(Trail)
COMPONENT(LineRenderer)
COMPONENT(Stains)
COMPONENT(Splash)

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
    // Units per second; only teleported objects are faster. The trail's `length` can't be the limit: a bullet may move farther than
    // that in one frame.
    constexpr float Fastest = 60;
    const Vec3 position = GetTransform().Position();
    const float distance = _count > 0 ? Distance(_points[_count - 1].position, position) : length;
    if (distance < length / Capacity) return;
    if (_count > 0 && distance > std::max(length, Fastest * Time::Delta())) _points[_count - 1].cut = true; // the object was teleported
    if (!isEmitting && (_count == 0 || _points[_count - 1].cut)) return;
    if (_count == Capacity) std::copy(_points + 1, _points + _count--, _points);
    _points[_count++] = {position, !isEmitting};
}

void LineRenderer::OnEnabled() { RenderList::Get().lines.push_back(this); }
void LineRenderer::OnDisabled() { std::erase(RenderList::Get().lines, this); }

namespace {
std::vector<Stains*> allStains;
}

struct StainDrawing {
    static void Draw(RenderList& list, const Camera& camera) {
        constexpr float Lasts = 25, Fades = 13; // seconds: a stain's lifetime, and how long before its end it begins to fade
        for (const Stains* stains : allStains) {
            if (!(camera.LayerMask() >> stains->Object().Layer() & 1)) continue;
            for (const auto& [pose, fullRadius, color, since] : stains->_stains) {
                const auto age = float(Time::Now() - since);
                const float radius = fullRadius * Clamp01(age / 0.12f), opacity = Clamp01((Lasts - age) / Fades);
                if (radius <= 0 || opacity <= 0) continue;
                const float outline = std::fmod(std::abs(pose.position.x), 1.0f); // so that no two stains look alike
                list.Add(Mark{MarkShape::Splat, pose.position, pose.rotation * Vec3{radius, 0, 0}, pose.rotation * Vec3{0, 0, radius},
                              color.WithAlpha(color.a * opacity), outline});
            }
        }
    }
};

void Stains::OnEnabled() {
    RenderList::Get().AddContributor(&StainDrawing::Draw);
    allStains.push_back(this);
}
void Stains::OnDisabled() { std::erase(allStains, this); }

void Splash::OnLateFrame() {
    if (!std::exchange(_isNew, false) || allStains.empty()) return;
    Stains& stains = *allStains.back();
    const Vec3 position = GetTransform().Position();
    float size = radius;
    auto ground = stains.findGround ? stains.findGround(position, size) : Pose{position.Flat(), {}};
    if (!ground) return;
    ground->position += ground->rotation * Vec3{0, 0.03f, 0};
    for (auto& old : stains._stains)
        if (Distance(old.pose.position, ground->position) < old.radius + size) old.radius = 0;
    stains._stains[stains._next++ % std::size(stains._stains)] = {*ground, size, color, Time::Now()};
}
