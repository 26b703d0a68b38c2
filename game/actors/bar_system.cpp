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
bool Overlap(const Rect& a, const Rect& b) { return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height; }
}
struct BarDrawing {
    static void Arrange() {
        const Camera* camera = Camera::Main();
        if (!camera) return;
        for (BarSystem* bar : Bars()) Place(*bar, *camera);
        for (BarSystem* bar : Bars())
            if (bar->IsVisible() && !bar->_isPlayers) Push(*bar);
        FadeTexts(*camera);
    }
    /// Updates where a bar and its texts are on the screen.
    static void Place(BarSystem& bar, const Camera& camera) {
        constexpr float Hud = 0.74f; // where the HUD begins, as a fraction of the distance from the center of the screen to its top
        constexpr float Gap = 0.2f;  // units between two bars
        const Transform &eye = camera.GetTransform(), *player = camera.Subject();
        const Vec3 actor = bar.GetTransform().Position(), seen = eye.GetPose().Inverse() * actor;
        const float depth = std::max(seen.z, 1.0f);
        // Near the top of the screen, a bar is lower, so that the HUD doesn't cover it.
        const float highest = std::max(0.0f, depth * Hud * std::tan(camera.FieldOfView() * DegToRad / 2) - seen.y);
        if (bar.changesSides && player) ChooseSide(bar, actor - player->Position(), eye, highest);
        const float usual = std::min(bar.lift * bar._side, highest);
        bar._pushed = bar.IsVisible() ? std::min(bar._pushed, (highest - usual) / depth) : 0;
        bar._shift = {0, usual + bar._pushed * depth};
        if (player) {
            const Vec3 offset = actor - player->Position();
            bar._shift.x = MoveAside(bar.width, {Dot(offset, eye.Right()), Dot(offset, eye.Up()) + bar._shift.y});
        }
        if (bar.texts) MoveTexts(bar, actor + eye.Right() * bar._shift.x + eye.Up() * (bar._shift.y - bar.lift), eye);

        const Vec2 room = bar.texts && bar.texts->IsActive() ? bar.room : Vec2{};
        const Vec2 size = {bar.width * bar._size + Gap + 2 * room.x, bar.height * bar._size + Gap + room.y};
        const Vec2 corner = {seen.x + bar._shift.x - size.x / 2, seen.y + bar._shift.y - (bar.height + Gap) / 2};
        bar._area = {corner.x / depth, corner.y / depth, size.x / depth, size.y / depth};
        bar._isPlayers = player && bar.GetTransform().IsChildOf(*player);
        bar._rank = bar._isPlayers ? bar._area.y : bar._area.Center().y - 0.75f * bar._pushed;
    }
    /// Moves a bar to the other side of its actor if it would cover less there: of the player's car, or of the actor itself where the HUD
    /// keeps the bar low.
    static void ChooseSide(BarSystem& bar, Vec3 fromCar, const Transform& eye, float highest) {
        constexpr float CarBottom = -1.4f, CarTop = 3; // units on the screen from the middle of the player's car, including its bars
        constexpr float Better = 0.5f;                 // units by which the bar has to cover less, so that it doesn't keep moving
        constexpr float Pace = 8;                      // per second; 2 is the way from one side to the other
        const bool isNear = std::abs(Dot(fromCar, eye.Right())) < bar.width / 2 + 1.2f;
        const auto covered = [&](float lift) {
            const float height = Dot(fromCar, eye.Up()) + lift;
            return isNear ? 3 * std::max(0.0f, std::min(height - CarBottom, CarTop - height)) : 0; // the player's car counts three times
        };
        const float above = covered(bar.lift) + std::max(0.0f, bar.lift - highest), below = covered(-bar.lift);
        bar._isBelow = below + (bar._isBelow ? 0 : Better) < above;
        bar._side = MoveTowards(bar._side, bar._isBelow ? -1 : 1, Pace * Time::RealDelta());
    }
    /// Moves the texts to `place`, and further out while the bar is enlarged, so that it never covers them.
    static void MoveTexts(BarSystem& bar, Vec3 place, const Transform& eye) {
        const Vec3 up = eye.Up() * (bar.height * (bar._size - 1)), right = eye.Right() * (bar.width / 2 * (bar._size - 1));
        bar.texts->GetTransform().SetPosition(place + up);
        if (bar.textLeft) bar.textLeft->GetTransform().SetPosition(place + up / 2 - right);
        if (bar.textRight) bar.textRight->GetTransform().SetPosition(place + up / 2 + right);
    }
    /// Returns how far a bar moves to the right or, if negative, to the left, so that its end doesn't cover the player's car. Only the
    /// wide bars of bosses move far. `fromCar` points from the car to the bar. The result changes gradually, so the bar never jumps.
    static float MoveAside(float width, Vec2 fromCar) {
        const float covered = std::clamp(width / 2 + 0.7f - std::abs(fromCar.x), 0.0f, width / 4);
        return covered * std::clamp(fromCar.x, -1.0f, 1.0f) * Clamp01(2 * (1.3f - std::abs(fromCar.y)));
    }
    /// Pushes a bar up or down, away from those that it covers. Without them, it slowly returns to its usual height.
    static void Push(BarSystem& bar) {
        constexpr float Away = 15, Back = 0.5f; // speeds, as fractions of the distance per second
        const Rect& area = bar._area;
        float covered = 0;
        for (const BarSystem* other : Bars()) {
            const Rect& its = other->_area;
            if (other == &bar || !other->IsVisible() || area.x > its.x + its.width || its.x > area.x + area.width) continue;
            if (bar._rank > other->_rank) covered += std::max(0.0f, its.y + its.height - area.y);
            else covered -= std::max(0.0f, area.y + area.height - its.y);
        }
        bar._pushed += (Away * covered - Back * bar._pushed) * Time::RealDelta();
    }
    /// Fades out texts that would cover another car's bar, or a text of a car nearer to the player's. The player's texts stay.
    static void FadeTexts(const Camera& camera) {
        constexpr float Out = 15, In = 3; // speeds, in opacity per second
        constexpr float Lead = 2;         // units by which a visible text counts as nearer, so that two texts don't take turns
        constexpr float Always = -1000;   // distance of what never gives way
        struct Part {
            const BarSystem* bar;
            WorldText* text; // null for the bar itself
            Rect area;
            float distance;
        };
        if (std::ranges::none_of(Bars(), [](const BarSystem* bar) { return bar->texts && bar->texts->IsActive(); })) return; // none in the campaign
        std::vector<Part> parts;
        const Vec3 player = (camera.Subject() ? *camera.Subject() : camera.GetTransform()).Position();
        for (const BarSystem* bar : Bars()) {
            if (bar->IsVisible()) {
                const Vec2 half = Vec2{bar->width, bar->height} * (bar->_size / 2);
                parts.push_back({bar, nullptr, camera.AreaOnScreen(CenterOf(*bar, camera.GetTransform()), half), Always});
            }
            if (!bar->texts || !bar->texts->IsActive()) continue;
            const float distance = bar->_isPlayers ? Always : Distance(player, bar->GetTransform().Position());
            for (WorldText* text : bar->texts->GetAllInChildren<WorldText>())
                if (text->Object().IsActive() && text->color.a > 0)
                    parts.push_back({bar, text, text->AreaOnScreen(camera), distance - Lead * text->opacity});
        }
        for (const Part& part : parts) {
            if (!part.text || part.bar->_isPlayers) continue;
            const bool givesWay = std::ranges::any_of(parts, [&](const Part& other) {
                const bool isShown = !other.text || other.text->opacity > 0;
                return other.bar != part.bar && isShown && other.distance < part.distance && Overlap(other.area, part.area);
            });
            part.text->opacity = Clamp01(part.text->opacity + (givesWay ? -Out : In) * Time::RealDelta());
        }
    }
    /// Returns the bar's center. The lower edge stays in place while the bar is enlarged.
    static Vec3 CenterOf(const BarSystem& bar, const Transform& eye) {
        return bar.GetTransform().Position() + eye.Right() * bar._shift.x + eye.Up() * (bar._shift.y + (bar._size - 1) * bar.height / 2);
    }
    /// The player's bar flashes amber while few hit points are left. Red bars are those of enemies.
    static bool IsFlashing(const BarSystem& bar) {
        constexpr float Few = 0.25f, Flashes = 2; // fraction of the hit points; flashes per second
        return bar._isPlayers && bar._value <= Few && std::fmod(Time::RealNow() * double(Flashes), 1) < 0.5;
    }
    static void Draw(RenderList& list, const Camera& camera) {
        if (Fight::IsOver()) return;
        const Vec3 right = camera.GetTransform().Right(), up = camera.GetTransform().Up();
        for (const BarSystem* bar : Bars()) {
            if (!bar->IsVisible()) continue;
            const Vec3 barCenter = CenterOf(*bar, camera.GetTransform());
            const float half = bar->width * bar->_size / 2;
            // An eighth of the height: the bar stays visible until a panel reaches its middle.
            const float opacity = HidesWorldTexts::OpacityBehind(camera, barCenter, {half, bar->height * bar->_size / 8});
            if (opacity <= 0) continue;
            const auto add = [&](float from, float to, float height, Color color) {
                list.Add(Mark{.shape = MarkShape::Bar,
                              .center = barCenter + right * ((from + to) / 2 * half),
                              .right = right * ((to - from) / 2 * half),
                              .up = up * (height * bar->_size),
                              .color = color.WithAlpha(color.a * opacity),
                              .width = 1,
                              .order = bar->_isPlayers ? 11 : 10}); // a bar that passes the player's is drawn behind it
            };
            constexpr float Rim = 0.05f, Least = 0.08f; // with less, the bar of a living car would look empty
            const bool isFlashing = IsFlashing(*bar);
            add(-1 - Rim, 1 + Rim, bar->height / 2 + Rim, Color::Hex(isFlashing ? 0x8A5200 : 0x06191E));
            if (bar->tellsLosses && bar->_trail > bar->_value) add(-1, -1 + 2 * bar->_trail, bar->height / 2, Color::Hex(0x6A858B));
            if (bar->_value > 0) add(-1, -1 + 2 * std::max(bar->_value, Least), bar->height / 2, isFlashing ? Color::Hex(0xFFB01F) : bar->color);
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
