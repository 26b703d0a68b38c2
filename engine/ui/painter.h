#pragma once

#include "engine/ui/fonts.h"
#include "engine/ui/widget.h"

#include <span>
#include <vector>

struct PaintVertex {
    float position[2];
    float place[2];  ///< from the middle of a box in units, or a place on a picture
    float half[2];   ///< of the box
    float shape[2];  ///< radius; kind: 0 box, 1 letter, 2 picture, 3 pie
    float color[4];  ///< premultiplied
};

/// Puts what widgets draw into as few calls as possible. Nothing is sent before all canvases were painted.
class Painter {
public:
    struct Call {
        int first, count;
        unsigned texture; ///< of a picture; 0: only boxes and letters
        float clip[4];    ///< left, bottom, width, height in pixels; width below 0: none
    };

    void Begin(float scale);
    /// Everything that follows lies in this space and is so opaque.
    void SetPlace(const Affine& place, float opacity) {
        _place = place;
        _opacity = opacity;
    }
    /// Cuts off what lies outside a rectangle of the present space; also inside the clip before.
    void PushClip(Rect rect);
    void PopClip();

    /// A rounded rectangle whose colour runs from the upper to the lower edge.
    void Box(Rect rect, float radius, Color top, Color bottom);
    void Box(Rect rect, float radius, Color color) { Box(rect, radius, color, color); }
    /// A share of a disc, clockwise from the top.
    void Pie(Rect rect, float share, Color color);
    void Picture(Rect rect, unsigned texture, Color color, Rect part = {0, 0, 1, 1});
    void Triangle(Vec2 a, Vec2 b, Vec2 c, Color color);
    /// A line of letters; `start` is where the pen stands on the base line.
    void Letters(Vec2 start, Face face, float size, std::span<const uint32_t> letters, Color color);

    const std::vector<PaintVertex>& Vertices() const { return _vertices; }
    const std::vector<Call>& Calls() const { return _calls; }

private:
    void Quad(const Vec2 (&corners)[4], const Vec2 (&places)[4], Vec2 half, float radius, float kind, const Color (&colors)[4]);
    void Need(unsigned texture);

    Affine _place;
    float _opacity = 1, _scale = 1;
    std::vector<PaintVertex> _vertices;
    std::vector<Call> _calls;
    std::vector<std::array<float, 4>> _clips;
};

/// Sends the calls to the graphics library.
void SendPaint(const Painter& painter);
