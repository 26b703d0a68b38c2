#pragma once

#include "engine/ui/fonts.h"
#include "engine/ui/widget.h"

#include <array>
#include <cstdint>
#include <vector>

/// Which corners of a box are rounded.
ENUM(Corners, All, None, Top, Bottom, Left, Right, Slant) // Slant: top left and bottom right

/// One rectangle as sent to OpenGL. Everything on a canvas consists of these. `part` depends on the kind, and is in pixels except for
/// texture coordinates:
/// - Box: half width, half height, corner radius, border width;
/// - Character, Picture: texture coordinates;
/// - Tooth: half width, half height, cut-off tip;
/// - Outside, which fills everything around a hole: center, half width and half height of the hole.
struct PaintQuad {
    enum Kind : uint8_t { Box, Character, Picture, Tooth, Outside };

    float corner[2], right[2], up[2]; ///< pixels: lower left corner, lower edge and left edge as vectors
    float part[4];                    ///< meaning depends on `kind`, see above
    float fraction;                   ///< fraction shown, clockwise from the top; if `kind` is `Outside`: the hole's corner radius
    int16_t clip[4];                  ///< left, bottom, right, top: pixels outside aren't drawn
    std::array<uint8_t, 4> topColor, bottomColor, edge;
    uint8_t kind, corners, unused[2];

    bool operator==(const PaintQuad&) const = default;
};

/// Collects everything that widgets draw, and combines it into as few draw calls as possible.
class Painter {
public:
    /// The shader programs. Some GPUs compute every branch of a shader for each pixel. So images and large boxes have simple programs
    /// of their own, and the inside of a large box has one that only fills it with a color. All other shapes share one program: they
    /// are too small to be worth more draw calls.
    enum class Program { Fill, Box, Picture, Others };
    struct Call {
        Program program;
        unsigned texture; ///< 0: the glyph atlas
        int first, count;

        bool operator==(const Call&) const = default;
    };
    /// Left, bottom, right and top, pixels.
    using Clip = std::array<int16_t, 4>;
    static constexpr Clip Everything = {-32768, -32768, 32767, 32767};

    /// Starts a new frame. `scale` is the number of pixels per canvas unit.
    void Begin(float scale);
    /// Sets the transform, opacity and clip rectangle for everything painted from here on. `growth` is the part of the transform's scale
    /// that isn't animated: text and edges are sharp at that size.
    void SetTransform(const Affine& transform, float opacity, const Clip& clip = Everything, float growth = 1);
    /// Returns the part of the current clip rectangle that is inside `rect`, which is in local units.
    Clip Cut(Rect rect) const { return Cut(_toPixels, rect, _clip); }
    static Clip Cut(const Affine& toPixels, Rect rect, const Clip& clip);
    void SetClip(const Clip& clip) { _clip = clip; }
    const Clip& GetClip() const { return _clip; }

    struct BoxStyle {
        Color topColor, bottomColor; ///< a gradient from the upper to the lower edge
        float radius = 0;
        float edge = 0; ///< width of the border, inside the rectangle
        Color edgeColor;
        Corners corners = Corners::All;
        float fraction = 1; ///< the part shown, clockwise from the top, 0 to 1
    };
    void Box(Rect rect, const BoxStyle& style);
    void Box(Rect rect, float radius, Color color) { Box(rect, {color, color, radius, 0, {}, Corners::All}); }
    void RotatedBox(Vec2 center, float angle, float side, float radius, Color color);
    /// Fills a rectangle except for a rounded hole.
    void Outside(Rect rect, Rect hole, float radius, Color color);
    /// A triangle with a slightly blunt tip.
    void Tooth(Rect rect, bool pointsUp, Color color);
    void Picture(Rect rect, unsigned texture, Color color, float fraction = 1);
    /// `pen` is the start of the glyph on its baseline.
    void Character(Vec2 pen, Face face, float size, uint32_t codepoint, Color color, float fraction = 1);

    const std::vector<PaintQuad>& Quads() const { return _quads; }
    const std::vector<Call>& Calls() const { return _calls; }
    /// True if this frame differs from the one before.
    bool HasChanged() const { return _quads != _quadsBefore || _calls != _callsBefore; }

private:
    PaintQuad& Add(PaintQuad::Kind kind, Vec2 low, Vec2 size, Color topColor, Color bottomColor, Program program = Program::Others,
                   unsigned texture = 0);
    std::array<uint8_t, 4> Pack(Color color) const;
    /// Rounds a rectangle to whole pixels, so that edges are sharp at every resolution. Rotated or scaled ones stay as they are.
    Rect Snapped(Rect rect) const;
    bool FillsPicture(Rect rect, const BoxStyle& style) const;
    void AddBox(Rect rect, const BoxStyle& style, uint8_t roundCorners);
    /// Must not be used with a rotated or scaled transform.
    void Fill(Rect rect, Color color);

    Affine _toPixels; // from local units to pixels
    float _opacity = 1;
    float _canvasScale = 1;     // pixels per canvas unit
    float _scale = 1;           // pixels per local unit, without animations
    float _stretch = 1;         // pixels per local unit
    bool _isAxisAligned = true; // neither rotated nor scaled by an animation
    Clip _clip = Everything;
    std::vector<PaintQuad> _quads, _quadsBefore;
    std::vector<Call> _calls, _callsBefore;
};

/// Updates the glyph atlas on the GPU and returns its OpenGL texture.
unsigned GlyphAtlasTexture();
/// Draws the frame with OpenGL.
void SendPaint(const Painter& painter);
