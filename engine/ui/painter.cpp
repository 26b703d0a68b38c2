#include "engine/ui/painter.h"

#include "engine/render/renderer.h"

#include <algorithm>
#include <cmath>
#include <utility>

void Painter::Begin(float scale) {
    std::swap(_quads, _quadsBefore);
    std::swap(_calls, _callsBefore);
    _quads.clear();
    _calls.clear();
    _quads.reserve(_quadsBefore.capacity());
    _calls.reserve(_callsBefore.capacity());
    if (Fonts::AreFull()) _callsBefore.clear(); // forces a redraw: the glyph atlas is about to be emptied and refilled
    Fonts::Tidy();
    _canvasScale = scale;
    SetTransform({}, 1);
}

void Painter::SetTransform(const Affine& transform, float opacity, const Clip& clip, float growth) {
    _toPixels = Affine{_canvasScale, 0, 0, _canvasScale, 0, 0} * transform;
    _scale = _canvasScale * growth;
    _opacity = Clamp01(opacity);
    _clip = clip;
    _stretch = std::hypot(_toPixels.a, _toPixels.b);
    _isAxisAligned = _toPixels.b == 0 && _toPixels.c == 0 && std::abs(_toPixels.a - _scale) < 1e-4f && std::abs(_toPixels.d - _scale) < 1e-4f;
}

Painter::Clip Painter::Cut(const Affine& toPixels, Rect rect, const Clip& clip) {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Vec2 corner :
         {Vec2{rect.x, rect.y}, {rect.x + rect.width, rect.y}, {rect.x, rect.y + rect.height}, {rect.x + rect.width, rect.y + rect.height}}) {
        const Vec2 p = toPixels * corner;
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    const auto whole = [](float v) { return int16_t(std::clamp(std::round(v), -32768.0f, 32767.0f)); };
    return {std::max(clip[0], whole(low.x)), std::max(clip[1], whole(low.y)), std::min(clip[2], whole(high.x)), std::min(clip[3], whole(high.y))};
}

std::array<uint8_t, 4> Painter::Pack(Color color) const {
    const float a = Clamp01(color.a) * _opacity;
    const auto byte = [](float v) { return uint8_t(Clamp01(v) * 255 + 0.5f); };
    return {byte(color.r * a), byte(color.g * a), byte(color.b * a), byte(a)};
}

Rect Painter::Snapped(Rect rect) const {
    if (!_isAxisAligned) return rect;
    const auto snap = [&](float v, float shift) { return (std::round(v * _scale + shift) - shift) / _scale; };
    const float x = snap(rect.x, _toPixels.x), y = snap(rect.y, _toPixels.y);
    return {x, y, snap(rect.x + rect.width, _toPixels.x) - x, snap(rect.y + rect.height, _toPixels.y) - y};
}

PaintQuad& Painter::Add(PaintQuad::Kind kind, Vec2 low, Vec2 size, Color topColor, Color bottomColor, Program program, unsigned texture) {
    if (_calls.empty() || _calls.back().program != program || _calls.back().texture != texture)
        _calls.push_back({program, texture, int(_quads.size()), 0});
    const Vec2 corner = _toPixels * low;
    ++_calls.back().count;
    return _quads.emplace_back(PaintQuad{{corner.x, corner.y},
                                         {_toPixels.a * size.x, _toPixels.b * size.x},
                                         {_toPixels.c * size.y, _toPixels.d * size.y},
                                         {},
                                         1,
                                         {_clip[0], _clip[1], _clip[2], _clip[3]},
                                         Pack(topColor),
                                         Pack(bottomColor),
                                         {},
                                         kind,
                                         0,
                                         {}});
}

namespace {
/// One bit per rounded corner: bottom left, bottom right, top left, top right.
uint8_t RoundCorners(Corners corners) {
    switch (corners) {
    case Corners::None: return 0;
    case Corners::Top: return 12;
    case Corners::Bottom: return 3;
    case Corners::Left: return 5;
    case Corners::Right: return 10;
    case Corners::Slant: return 6;
    default: return 15;
    }
}
}

bool Painter::FillsPicture(Rect rect, const BoxStyle& style) const {
    if (!_isAxisAligned || style.radius > 0 || style.fraction < 1) return false;
    const Clip seen = Cut(rect);
    return seen[0] <= 0 && seen[1] <= 0 && seen[2] >= Renderer::Width() && seen[3] >= Renderer::Height();
}

void Painter::Box(Rect rect, const BoxStyle& style) {
    rect = Snapped(rect);
    if (rect.width <= 0 || rect.height <= 0 || _opacity <= 0) return;
    const float cover = FillsPicture(rect, style) ? std::min(style.topColor.a, style.bottomColor.a) * _opacity : 0;
    if (cover > 0.7f) Renderer::ReportCovered();
    if (cover >= 1) { // the box hides everything painted so far
        _quads.clear();
        _calls.clear();
    }
    // Draw the part between the rounded ends with the cheapest shader program, if it has one color.
    const uint8_t round = RoundCorners(style.corners);
    constexpr float Broad = 10000; // pixels; smaller areas aren't worth a draw call
    const float end = std::ceil(2 * style.radius * _stretch) / _stretch, straight = rect.height - 2 * end;
    const bool isEven = _isAxisAligned && style.topColor == style.bottomColor && style.edge <= 0 && style.fraction >= 1;
    if (!isEven || straight <= 0 || rect.width * straight * _stretch * _stretch < Broad) return AddBox(rect, style, round);
    if (end > 0) {
        AddBox({rect.x, rect.y, rect.width, end}, style, round & RoundCorners(Corners::Bottom));
        AddBox({rect.x, rect.y + end + straight, rect.width, end}, style, round & RoundCorners(Corners::Top));
    }
    Fill({rect.x, rect.y + end, rect.width, straight}, style.topColor);
}

void Painter::AddBox(Rect rect, const BoxStyle& style, uint8_t roundCorners) {
    constexpr float Large = 500;                     // a quarter of a box's area in pixels; larger boxes have their own shader program
    const float rim = 1 / std::max(_stretch, 1e-3f); // space for the anti-aliased edge
    const float x = rect.width / 2 * _stretch, y = rect.height / 2 * _stretch;
    PaintQuad& quad = Add(PaintQuad::Box, {rect.x - rim, rect.y - rim}, {rect.width + 2 * rim, rect.height + 2 * rim}, style.topColor,
                          style.bottomColor, x * y > Large && style.fraction >= 1 ? Program::Box : Program::Others);
    const float parts[] = {x, y, std::min({style.radius * _stretch, x, y}), style.edge * _stretch};
    std::ranges::copy(parts, quad.part);
    quad.edge = style.edge > 0 ? Pack(style.edgeColor) : quad.topColor;
    quad.corners = roundCorners;
    quad.fraction = style.fraction;
}

void Painter::Fill(Rect rect, Color color) {
    const Clip seen = Cut(rect);
    if (seen[0] >= seen[2] || seen[1] >= seen[3]) return;
    PaintQuad& quad = Add(PaintQuad::Box, {}, {}, color, color, Program::Fill);
    quad.corner[0] = seen[0];
    quad.corner[1] = seen[1];
    quad.right[0] = float(seen[2] - seen[0]);
    quad.up[1] = float(seen[3] - seen[1]);
}

void Painter::RotatedBox(Vec2 center, float angle, float side, float radius, Color color) {
    const Affine outer = _toPixels;
    const bool wasStraight = std::exchange(_isAxisAligned, false);
    const float c = std::cos(angle), s = std::sin(angle);
    _toPixels = _toPixels * Affine{c, s, -s, c, center.x, center.y};
    Box({-side / 2, -side / 2, side, side}, radius, color);
    _toPixels = outer;
    _isAxisAligned = wasStraight;
}

void Painter::Outside(Rect rect, Rect hole, float radius, Color color) {
    if (_opacity <= 0) return;
    rect = Snapped(rect);
    hole = Snapped(hole);
    PaintQuad& quad = Add(PaintQuad::Outside, {rect.x, rect.y}, {rect.width, rect.height}, color, color);
    const Vec2 center = _toPixels * hole.Center();
    const float parts[] = {center.x, center.y, hole.width / 2 * _stretch, hole.height / 2 * _stretch};
    std::ranges::copy(parts, quad.part);
    quad.fraction = std::max(1.0f, std::min({radius * _stretch, parts[2], parts[3]}));
    quad.corners = 15;
}

void Painter::Tooth(Rect rect, bool pointsUp, Color color) {
    if (_opacity <= 0) return;
    const float rim = 1 / std::max(_stretch, 1e-3f), up = pointsUp ? 1.0f : -1.0f;
    PaintQuad& quad = Add(PaintQuad::Tooth, {rect.x - rim, rect.y + (pointsUp ? -rim : rect.height + rim)},
                          {rect.width + 2 * rim, up * (rect.height + 2 * rim)}, color, color);
    const float parts[] = {rect.width / 2 * _stretch, rect.height / 2 * _stretch, rect.width * 0.03f * _stretch, 0};
    std::ranges::copy(parts, quad.part);
}

void Painter::Picture(Rect rect, unsigned texture, Color color, float fraction) {
    if (!texture || _opacity <= 0 || fraction <= 0) return;
    PaintQuad& quad = Add(PaintQuad::Picture, {rect.x, rect.y}, {rect.width, rect.height}, color, color,
                          fraction < 1 ? Program::Others : Program::Picture, texture);
    quad.part[2] = quad.part[3] = 1;
    quad.fraction = fraction;
}

void Painter::Character(Vec2 pen, Face face, float size, uint32_t codepoint, Color color, float fraction) {
    if (_opacity <= 0 || fraction <= 0) return;
    const int pixels = std::clamp(int(std::lround(size * _scale)), 6, Fonts::LargestGlyph);
    const Glyph& glyph = Fonts::Get(face, pixels, codepoint);
    if (glyph.width <= 0) return;
    const float unit = size / float(pixels);
    // Puts the baseline on whole pixels, for sharp text. Doing the same horizontally would space small text unevenly.
    if (_isAxisAligned) pen.y = (std::round(pen.y * _scale + _toPixels.y) - _toPixels.y) / _scale;
    PaintQuad& quad =
        Add(PaintQuad::Character, {pen.x + glyph.x * unit, pen.y + glyph.y * unit}, {glyph.width * unit, glyph.height * unit}, color, color);
    const float parts[] = {glyph.u0, glyph.v1, glyph.u1, glyph.v0};
    std::ranges::copy(parts, quad.part);
    quad.fraction = fraction;
}
