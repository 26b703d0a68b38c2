#include "engine/ui/world_text.h"

#include "engine/core/text.h"
#include "engine/render/camera.h"
#include "engine/render/render_list.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painter.h"

#include <vector>

COMPONENT(HidesWorldTexts)
COMPONENT(WorldText)

namespace {
std::vector<WorldText*>& Texts() {
    static std::vector<WorldText*> texts;
    return texts;
}
std::vector<HidesWorldTexts*>& Panels() {
    static std::vector<HidesWorldTexts*> panels;
    return panels;
}

/// Returns 1 if the rectangles don't touch, and 0 once they overlap by a third of the smaller one's width and height. Changes gradually
/// in between.
float OpacityBeside(const Rect& shape, const Rect& other) {
    const float x = std::min(shape.x + shape.width, other.x + other.width) - std::max(shape.x, other.x);
    const float y = std::min(shape.y + shape.height, other.y + other.height) - std::max(shape.y, other.y);
    if (x <= 0 || y <= 0) return 1;
    return 1 - Clamp01(3 * std::min(x / std::min(shape.width, other.width), y / std::min(shape.height, other.height)));
}

/// Returns the font size in pixels for a text at this distance. There are only three sizes, so that a moving camera doesn't fill the
/// glyph atlas.
int PixelsFor(float size, float distance, float fieldOfView) {
    const float pixels = size * float(Renderer::Height()) / (2 * std::max(distance, 0.1f) * std::tan(fieldOfView / 2 * DegToRad));
    return pixels > 96 ? 192 : pixels > 48 ? 96 : 48;
}

/// Calls `put` with each character and its pen position, as fractions of the font size. Returns the width.
template<class Put> float ForEachGlyph(const WorldText& text, Put&& put) {
    if (text.face == Face::Icon) {
        const uint32_t icon = Fonts::IconCodepoint(text.text);
        if (icon) put(icon, 0.0f);
        return icon ? Fonts::Advance(text.face, icon) : 0;
    }
    float pen = 0;
    uint32_t last = 0;
    for (std::string_view rest = text.text; !rest.empty();) {
        const uint32_t codepoint = TakeCharacter(rest);
        if (last) pen += Fonts::Kerning(text.face, last, codepoint);
        put(codepoint, pen);
        pen += Fonts::Advance(text.face, codepoint);
        last = codepoint;
    }
    return pen;
}

/// Returns the opacity of a text that gives way. `halfSize` is half its width and height, in units.
float OpacityOf(const Camera& camera, Vec3 center, Vec2 halfSize) {
    constexpr Vec2 Subject = {0.9f, 1}; // half the size of a car on the screen, in units
    const float opacity = HidesWorldTexts::OpacityBehind(camera, center, halfSize);
    if (opacity <= 0 || !camera.Subject()) return opacity;
    return opacity * OpacityBeside(camera.AreaOnScreen(center, halfSize), camera.AreaOnScreen(camera.Subject()->Position(), Subject));
}

void Draw(const WorldText& text, RenderList& list, const Camera& camera) {
    const Transform& eye = camera.GetTransform();
    const Transform& transform = text.GetTransform();
    const float size = text.size * transform.Scale().y;
    const Vec3 right = (text.isFlat ? transform.Right() : eye.Right()) * size, up = (text.isFlat ? transform.Forward() : eye.Up()) * size;
    const int pixels = PixelsFor(size, Distance(eye.Position(), transform.Position()), camera.FieldOfView());
    const float width = ForEachGlyph(text, [](uint32_t, float) {});
    const Vec3 start = transform.Position() + eye.Right() * text.shift.x + eye.Up() * text.shift.y - right * (width * float(1 + text.align) / 2) -
                       up * (Fonts::CapitalHeight / 2);
    float opacity = text.opacity;
    if (text.givesWay && opacity > 0) {
        const Vec2 half = {width / 2, Fonts::CapitalHeight / 2};
        opacity *= OpacityOf(camera, start + right * half.x + up * half.y, half * size);
    }
    if (opacity <= 0) return;
    const auto put = [&](Vec3 from, Color color) {
        ForEachGlyph(text, [&](uint32_t codepoint, float pen) {
            const Glyph& glyph = Fonts::Get(text.face, pixels, codepoint);
            if (glyph.width <= 0) return;
            const float unit = 1 / float(pixels), halfWidth = glyph.width * unit / 2, halfHeight = glyph.height * unit / 2;
            const Vec3 center = from + right * (pen + glyph.x * unit + halfWidth) + up * (glyph.y * unit + halfHeight);
            list.AddGlyph(center, right * halfWidth, up * halfHeight, color, {glyph.u0, glyph.v1, glyph.u1, glyph.v0}, text.order);
        });
    };
    if (text.edge) {
        constexpr float Edge = 0.045f, Slant = Edge * 0.7f;
        for (const Vec2 offset :
             {Vec2{Edge, 0}, {-Edge, 0}, {0, Edge}, {0, -Edge}, {Slant, Slant}, {-Slant, Slant}, {Slant, -Slant}, {-Slant, -Slant}})
            put(start + right * offset.x + up * offset.y, text.edge->WithAlpha(text.edge->a * text.color.a * opacity * opacity));
    }
    put(start, text.color.WithAlpha(text.color.a * opacity));
}

void DrawAll(RenderList& list, const Camera& camera) {
    for (const WorldText* text : Texts())
        if (!text->text.empty() && text->color.a > 0 && camera.LayerMask() >> text->Object().Layer() & 1) Draw(*text, list, camera);
}
}

float HidesWorldTexts::OpacityBehind(const Camera& camera, Vec3 center, Vec2 halfSize) {
    if (Panels().empty()) return 1;
    const Rect shape = camera.AreaOnScreen(center, halfSize);
    float opacity = 1;
    for (const HidesWorldTexts* panel : Panels()) {
        const Widget& widget = *panel->_widget;
        const Vec2 from = widget.CanvasTransform() * Vec2{} * Canvas::Scale();
        const Vec2 to = widget.CanvasTransform() * Vec2{widget.Width(), widget.Height()} * Canvas::Scale();
        if (widget.ShownOpacity() > 0) opacity = std::min(opacity, OpacityBeside(shape, {from.x, from.y, to.x - from.x, to.y - from.y}));
    }
    return opacity;
}
void HidesWorldTexts::OnEnabled() {
    _widget = Object().Get<Widget>();
    if (_widget) Panels().push_back(this);
}
void HidesWorldTexts::OnDisabled() { std::erase(Panels(), this); }

void WorldText::OnEnabled() {
    RenderList::Get().AddContributor(&DrawAll);
    Renderer::SetGlyphAtlas(&GlyphAtlasTexture);
    Texts().push_back(this);
}
void WorldText::OnDisabled() { std::erase(Texts(), this); }

Rect WorldText::AreaOnScreen(const Camera& camera) const {
    const Transform& eye = camera.GetTransform();
    const float unit = size * GetTransform().Scale().y, width = unit * ForEachGlyph(*this, [](uint32_t, float) {});
    const Vec3 center = GetTransform().Position() + eye.Right() * (shift.x - width * float(align) / 2) + eye.Up() * shift.y;
    return camera.AreaOnScreen(center, {(width + unit / 2) / 2, unit / 2});
}
bool WorldText::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Color: return value.Take(color);
    case AnimatedProperty::Opacity: return value.Take(color.a);
    case AnimatedProperty::Size: return value.Take(size);
    default: return false;
    }
}
