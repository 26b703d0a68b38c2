#include "game/actors/bar_system.h"

#include "engine/render/camera.h"
#include "engine/render/marks.h"
#include "engine/render/render_list.h"
#include "engine/scene/time.h"
#include "engine/ui/world_text.h"
#include "game/contracts/fight.h"

COMPONENT(BarSystem)

namespace {
std::vector<BarSystem*>& Bars() {
    static std::vector<BarSystem*> bars;
    return bars;
}
}
struct BarDrawing {
    static void Draw(RenderList& list, const Camera& camera) {
        if (Fight::IsOver()) return;
        const Vec3 right = camera.GetTransform().Right(), up = camera.GetTransform().Up();
        for (const BarSystem* bar : Bars()) {
            if (!bar->_isShown || (bar->hidesWhenEmpty && bar->_value <= 0) || (bar->hidesWhenFull && bar->_value >= 1)) continue;
            const Vec3 actor = bar->GetTransform().Position();
            // Near the top of the screen, the bar is lower, so that the HUD doesn't cover it.
            const float lift = std::min(bar->lift, RoomBelowHud(camera, actor));
            const Vec3 barCenter =
                actor + up * (lift + (bar->_size - 1) * bar->height / 2); // keeps the lower edge in place while the bar is enlarged
            const auto add = [&](float from, float to, float height, Color color, int order) {
                const float half = bar->width * bar->_size / 2;
                list.Add(Mark{.shape = MarkShape::Bar,
                              .center = barCenter + right * ((from + to) / 2 * half),
                              .right = right * ((to - from) / 2 * half),
                              .up = up * (height * bar->_size),
                              .color = color,
                              .width = 1,
                              .order = order});
            };
            const float rim = 0.05f;
            add(-1 - rim, 1 + rim, bar->height / 2 + rim, Color::Hex(0x06191E), 10);
            if (bar->tellsLosses && bar->_trail > bar->_value) add(-1, -1 + 2 * bar->_trail, bar->height / 2, Color::Hex(0xFFFFFF), 11);
            if (bar->_value > 0) add(-1, -1 + 2 * bar->_value, bar->height / 2, bar->color, 12);
        }
    }
};
void BarSystem::OnEnabled() {
    RenderList::Get().AddContributor(&BarDrawing::Draw);
    Bars().push_back(this);
}
void BarSystem::OnDisabled() { std::erase(Bars(), this); }

// Seconds from a large loss of hit points until the bar is fully enlarged, starts to shrink, and has its normal size again
constexpr float PopsUp = 0.05f, StaysUp = 0.25f, ComesBack = 1.25f;

void BarSystem::SetValue(float fraction) {
    const float before = std::exchange(_value, Clamp01(fraction));
    if (!tellsLosses || _value == before) return;
    _trail = std::max(_trail, _value);
    if (_value > before) return;
    _sinceLoss = 0;
    const float loss = _trail - _value;
    if (loss <= 0.05f || _sincePop < PopsUp) return;
    _popFrom = _size;
    _popTo = std::min(1 + loss * 5, 2.5f);
    _sincePop = 0;
}
void BarSystem::OnFrame() {
    if (!tellsLosses) return;
    const float before = _sinceLoss;
    _sinceLoss += Time::RealDelta();
    if (before < 1.2f) _trailStep = (_trail - _value) * 2; // the lost part stays visible for 1.2 s, then shrinks away within half a second
    else _trail = std::max(_value, _trail - _trailStep * Time::RealDelta());
    _sincePop += Time::RealDelta();
    if (_sincePop < PopsUp) _size = Lerp(_popFrom, _popTo, _sincePop / PopsUp);
    else _size = Lerp(_popTo, 1, Clamp01((_sincePop - StaysUp) / (ComesBack - StaysUp)));
}
