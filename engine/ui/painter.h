#pragma once

#include "engine/ui/fonts.h"
#include "engine/ui/widget.h"

#include <array>
#include <cstdint>
#include <vector>

/// Which corners of a box are round.
ENUM(Corners, All, None, Top, Bottom, Left, Right, Slant) // Slant: top left and bottom right

/// One rectangle as the graphics library gets it; everything on a canvas is made of them.
struct PaintQuad {
    enum Kind : uint8_t { Box, Letter, Picture, Tooth, Outside };

    float corner[2], right[2], up[2]; ///< pixels; of the lower left corner, then ways along its edges
    float part[4];                    ///< of a box: half its size, radius, width of its edge, in pixels; of a hole: middle, half its
                                      ///< size; else of the picture
    float share;                      ///< of its turn around the middle, clockwise from the top, 0 to 1; of a hole: radius
    int16_t clip[4];                  ///< left, bottom, right, top: pixels outside aren't touched
    std::array<uint8_t, 4> above, below, edge;
    uint8_t kind, corners, unused[2];

    bool operator==(const PaintQuad&) const = default;
};

/// Puts what widgets draw into as few calls as possible.
class Painter {
public:
    /// Some machines reckon for each pixel all that a program could draw. So pictures, and boxes that cover much of the screen, have
    /// programs that can do nothing else, and the middle of such a box one that only fills. Other small things aren't worth a call.
    enum class Program { Fill, Box, Picture, Others };
    struct Call {
        Program program;
        unsigned texture; ///< 0: all letters
        int first, count;

        bool operator==(const Call&) const = default;
    };
    /// Left, bottom, right and top, pixels.
    using Clip = std::array<int16_t, 4>;
    static constexpr Clip Everything = {-32768, -32768, 32767, 32767};

    /// Starts a new picture with so many pixels a unit.
    void Begin(float scale);
    /// Everything that follows lies in this space, is so opaque and cut off at `clip`.
    void SetPlace(const Affine& place, float opacity, const Clip& clip = Everything);
    /// The part of the present clip that lies in a rectangle of the present space.
    Clip Cut(Rect rect) const { return Cut(_place, rect, _clip); }
    static Clip Cut(const Affine& toPixels, Rect rect, const Clip& clip);
    void SetClip(const Clip& clip) { _clip = clip; }
    const Clip& GetClip() const { return _clip; }

    struct BoxLook {
        Color above, below; ///< it runs from the upper to the lower edge
        float radius = 0;
        float edge = 0; ///< width of a line inside the rim
        Color edgeColor;
        Corners corners = Corners::All;
        float share = 1; ///< of its turn around the middle
    };
    void Box(Rect rect, const BoxLook& look);
    void Box(Rect rect, float radius, Color color) { Box(rect, {color, color, radius, 0, {}, Corners::All}); }
    void TurnedBox(Vec2 middle, float angle, float side, float radius, Color color);
    /// All of a rectangle but a rounded hole.
    void Outside(Rect rect, Rect hole, float radius, Color color);
    /// A triangle that stands on the lower edge, its tip a little blunt.
    void Tooth(Rect rect, bool pointsUp, Color color);
    void Picture(Rect rect, unsigned texture, Color color, float share = 1);
    /// `pen` is where the letter stands on its base line.
    void Letter(Vec2 pen, Face face, float size, uint32_t letter, Color color, float share = 1);

    const std::vector<PaintQuad>& Quads() const { return _quads; }
    const std::vector<Call>& Calls() const { return _calls; }
    /// Whether they differ from those of the picture before.
    bool HasChanged() const { return _quads != _quadsBefore || _calls != _callsBefore; }

private:
    PaintQuad& Add(PaintQuad::Kind kind, Vec2 low, Vec2 size, Color above, Color below, Program program = Program::Others, unsigned texture = 0);
    std::array<uint8_t, 4> Pack(Color color) const;
    /// Whole pixels, where nothing is turned or stretched: edges stay crisp at every resolution.
    Rect Snapped(Rect rect) const;
    bool FillsPicture(Rect rect, const BoxLook& look) const;
    void AddBox(Rect rect, const BoxLook& look, uint8_t roundCorners);
    /// Nothing may be turned or stretched.
    void Fill(Rect rect, Color color);

    Affine _place; // from the present space to pixels
    float _opacity = 1, _scale = 1;
    float _stretch = 1; // pixels a unit of the present space
    bool _isStraight = true;
    Clip _clip = Everything;
    std::vector<PaintQuad> _quads, _quadsBefore;
    std::vector<Call> _calls, _callsBefore;
};

/// The picture of all letters, up to date, as a texture of the graphics library.
unsigned TextureOfLetters();
/// Sends the picture to the graphics library.
void SendPaint(const Painter& painter);
