#include "engine/ui/painter.h"

#include <algorithm>

void Painter::Begin(float scale) {
    _scale = scale;
    _vertices.clear();
    _calls.clear();
    _clips.clear();
    _opacity = 1;
}

void Painter::PushClip(Rect rect) {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Vec2 corner : {Vec2{rect.x, rect.y}, {rect.x + rect.width, rect.y}, {rect.x, rect.y + rect.height}, {rect.x + rect.width, rect.y + rect.height}}) {
        const Vec2 p = _place * corner * _scale;
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    if (!_clips.empty()) {
        const auto& outer = _clips.back();
        low = {std::max(low.x, outer[0]), std::max(low.y, outer[1])};
        high = {std::min(high.x, outer[0] + outer[2]), std::min(high.y, outer[1] + outer[3])};
    }
    _clips.push_back({low.x, low.y, std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y)});
}

void Painter::PopClip() { _clips.pop_back(); }

void Painter::Need(unsigned texture) {
    static constexpr std::array<float, 4> Everything = {0, 0, -1, -1};
    const auto& clip = _clips.empty() ? Everything : _clips.back();
    if (!_calls.empty()) {
        Call& call = _calls.back();
        if (std::equal(clip.begin(), clip.end(), call.clip) && (texture == 0 || call.texture == 0 || call.texture == texture)) {
            if (texture) call.texture = texture;
            return;
        }
    }
    _calls.push_back({int(_vertices.size()), 0, texture, {clip[0], clip[1], clip[2], clip[3]}});
}

void Painter::Quad(const Vec2 (&corners)[4], const Vec2 (&places)[4], Vec2 half, float radius, float kind, const Color (&colors)[4]) {
    for (const int i : {0, 1, 2, 2, 1, 3}) {
        const Vec2 p = _place * corners[i] * _scale;
        const float a = colors[i].a * _opacity;
        _vertices.push_back({{p.x, p.y}, {places[i].x, places[i].y}, {half.x, half.y}, {radius, kind}, {colors[i].r * a, colors[i].g * a, colors[i].b * a, a}});
    }
    _calls.back().count += 6;
}

void Painter::Box(Rect rect, float radius, Color top, Color bottom) {
    if (rect.width <= 0 || rect.height <= 0 || _opacity <= 0) return;
    Need(0);
    const Vec2 half{rect.width / 2, rect.height / 2}, middle = rect.Center();
    constexpr float rim = 1; // room for the soft edge
    const Vec2 out = half + Vec2{rim, rim};
    const Vec2 places[] = {{-out.x, -out.y}, {out.x, -out.y}, {-out.x, out.y}, {out.x, out.y}};
    const Vec2 corners[] = {middle + places[0], middle + places[1], middle + places[2], middle + places[3]};
    Quad(corners, places, half, std::min({radius, half.x, half.y}), 0, {bottom, bottom, top, top});
}

void Painter::Pie(Rect rect, float share, Color color) {
    if (share <= 0 || _opacity <= 0) return;
    Need(0);
    const Vec2 half{rect.width / 2, rect.height / 2}, middle = rect.Center();
    const Vec2 places[] = {{-half.x, -half.y}, {half.x, -half.y}, {-half.x, half.y}, {half.x, half.y}};
    const Vec2 corners[] = {middle + places[0], middle + places[1], middle + places[2], middle + places[3]};
    Quad(corners, places, half, std::min(share, 1.0f), 3, {color, color, color, color});
}

void Painter::Picture(Rect rect, unsigned texture, Color color, Rect part) {
    if (!texture || _opacity <= 0) return;
    Need(texture);
    const Vec2 corners[] = {{rect.x, rect.y}, {rect.x + rect.width, rect.y}, {rect.x, rect.y + rect.height}, {rect.x + rect.width, rect.y + rect.height}};
    const Vec2 places[] = {{part.x, part.y}, {part.x + part.width, part.y}, {part.x, part.y + part.height}, {part.x + part.width, part.y + part.height}};
    Quad(corners, places, {}, 0, 2, {color, color, color, color});
}

void Painter::Triangle(Vec2 a, Vec2 b, Vec2 c, Color color) {
    if (_opacity <= 0) return;
    Need(0);
    const Vec2 corners[] = {a, b, c, c}, places[] = {{}, {}, {}, {}};
    Quad(corners, places, {1e4f, 1e4f}, 0, 0, {color, color, color, color});
}

void Painter::Letters(Vec2 start, Face face, float size, std::span<const uint32_t> letters, Color color) {
    if (_opacity <= 0) return;
    Need(0);
    const int pixels = std::max(6, int(std::lround(size * _scale)));
    const float unit = size / float(pixels);
    for (const uint32_t letter : letters) {
        const Glyph& glyph = Fonts::Get(face, pixels, letter);
        if (glyph.width > 0) {
            const float x = start.x + glyph.x * unit, y = start.y + glyph.y * unit, w = glyph.width * unit, h = glyph.height * unit;
            const Vec2 corners[] = {{x, y}, {x + w, y}, {x, y + h}, {x + w, y + h}};
            const Vec2 places[] = {{glyph.u0, glyph.v1}, {glyph.u1, glyph.v1}, {glyph.u0, glyph.v0}, {glyph.u1, glyph.v0}};
            Quad(corners, places, {}, 0, 1, {color, color, color, color});
        }
        start.x += glyph.advance * unit;
    }
}
