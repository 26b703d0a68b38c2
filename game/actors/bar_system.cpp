#include "game/actors/bar_system.h"

#include "engine/render/camera.h"
#include "engine/render/marks.h"
#include "engine/render/render_list.h"
#include "engine/scene/frame.h"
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
    /// The part of the screen that a bar and its texts take up.
    struct Place {
        BarSystem* bar;
        bool isPlayers;
        float depth; // distance from the camera, measured along its view
        Rect rect;   // in units at a depth of 1
    };
    static bool IsPlayers(const BarSystem& bar, const Camera& camera) { return camera.Subject() && bar.GetTransform().IsChildOf(*camera.Subject()); }
    static Place PlaceOf(BarSystem& bar, const Camera& camera) {
        const Vec3 seen = camera.GetTransform().GetPose().Inverse() * bar.GetTransform().Position();
        const Vec2 room = bar.texts && bar.texts->IsActive() ? bar.room : Vec2{};
        constexpr float Gap = 0.2f;
        const float width = bar.width * bar._size + Gap + 2 * room.x, height = bar.height * bar._size + Gap + room.y;
        const float depth = std::max(seen.z, 1.0f);
        return {&bar,
                IsPlayers(bar, camera),
                depth,
                {(seen.x - width / 2) / depth, (seen.y + bar.lift - bar.height / 2) / depth, width / depth, height / depth}};
    }
    static bool Overlap(const Rect& a, const Rect& b) {
        return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
    }
    /// Moves bars up on the screen until none covers another. The player's own bars keep their place.
    static void Arrange() {
        const Camera* camera = Camera::Main();
        if (!camera || Fight::IsOver()) return;
        static std::vector<Place> places;
        places.clear();
        for (BarSystem* bar : Bars())
            if (bar->IsVisible()) places.push_back(PlaceOf(*bar, *camera));
            else bar->_raised = 0;
        // From the lowest to the highest, as they were drawn last: bars that touch keep their order, whatever their cars do.
        std::ranges::sort(places, {}, [](const Place& each) { return std::pair(!each.isPlayers, each.rect.y + each.bar->_raised / each.depth); });
        for (auto place = places.begin(); place != places.end(); ++place) {
            if (place->isPlayers) continue;
            BarSystem& bar = *place->bar;
            const float from = place->rect.y;
            // Once moved up, a bar stays there until it is well clear of the others, so that it doesn't jump while the cars shake.
            const float margin = std::min(bar._raised, 0.4f) / place->depth;
            const auto isCovered = [&](const Place& other) {
                const auto& [x, y, width, height] = place->rect;
                return Overlap({x, y, width, height + margin}, other.rect);
            };
            for (auto other = places.begin(); (other = std::find_if(places.begin(), place, isCovered)) != place;)
                place->rect.y = other->rect.y + other->rect.height;
            bar._raised = Lerp(bar._raised, (place->rect.y - from) * place->depth, Time::RealDelta() * 10);
            if (bar.texts) bar.texts->GetTransform().SetPosition(bar.GetTransform().Position() + camera->GetTransform().Up() * bar._raised);
        }
    }
    static void Draw(RenderList& list, const Camera& camera) {
        if (Fight::IsOver()) return;
        const Vec3 right = camera.GetTransform().Right(), up = camera.GetTransform().Up();
        for (const BarSystem* bar : Bars()) {
            if (!bar->IsVisible()) continue;
            const Vec3 actor = bar->GetTransform().Position();
            // Near the top of the screen, the bar is lower, so that the HUD doesn't cover it.
            const float lift = std::min(bar->lift + bar->_raised, RoomBelowHud(camera, actor));
            const Vec3 barCenter =
                actor + up * (lift + (bar->_size - 1) * bar->height / 2); // keeps the lower edge in place while the bar is enlarged
            // A bar that passes the player's is drawn behind it.
            const int order = IsPlayers(*bar, camera) ? 11 : 10;
            const auto add = [&](float from, float to, float height, Color color) {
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
            add(-1 - rim, 1 + rim, bar->height / 2 + rim, Color::Hex(0x06191E));
            if (bar->tellsLosses && bar->_trail > bar->_value) add(-1, -1 + 2 * bar->_trail, bar->height / 2, Color::Hex(0xFFFFFF));
            if (bar->_value > 0) add(-1, -1 + 2 * bar->_value, bar->height / 2, bar->color);
        }
    }
};
static const bool arranges = Frame::AddCallback(Frame::Stage::Layout, &BarDrawing::Arrange);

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
