#pragma once

#include "engine/ui/fonts.h"
#include "engine/ui/widget.h"

#include <optional>
#include <string>
#include <vector>

/// Displays text. The Display font writes everything in capitals except units: "6 s". Lines are made equally long, unless `lines` is 0
/// and the text is aligned to a side. `lines` also decides what happens to text that is too wide:
/// - 1: it shrinks;
/// - 2: it shrinks to 70 % at most, otherwise it breaks into two lines;
/// - 0 or more than 2: it breaks into lines, and shrinks only if that isn't enough.
///
/// Tags: <color=#RRGGBB>, <size=N>, <b>, <link=ADDRESS>, <icon=NAME>.
class Text : public Widget {
public:
    Face face = Face::Text;
    float fontSize = 34;
    int align = 0;               ///< -1 left, 0 center, 1 right
    int alignUp = 0;             ///< 1 top, 0 center, -1 bottom
    std::optional<Color> color;  ///< empty: inherited from the box around it
    float outline = 0;           ///< width of the dark outline around the glyphs
    float shadow = 0;            ///< units that the drop shadow is shifted down; 0: none
    int lines = 2;               ///< maximum number; 0: no limit
    float widest = 0;            ///< maximum width requested from a group; 0: no limit
    bool partsThousands = false; ///< separates thousands with a thin gap
    bool hidesLast = false;      ///< leaves the last character's space empty, for a blinking caret

    const std::string& GetText() const { return text; }
    virtual void SetText(std::string value) {
        text = std::move(value);
        _hasTags = true;
    }
    /// Sets a text typed by the player, in which tags have no effect.
    void SetTypedText(std::string value) {
        text = std::move(value);
        _hasTags = false;
    }
    /// Returns the link at a point of the canvas; empty if there is none.
    std::string LinkAt(Vec2 point) const;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Widget, text, face, fontSize, align, alignUp, color, outline, shadow, lines, widest, partsThousands)

protected:
    void Paint(Painter& painter) const override;
    Vec2 Measure(float width) const override;
    std::string text;

private:
    /// Everything that the positions of the glyphs depend on.
    struct Source {
        float width = -1, height = -1, fontSize = 0;
        Face face = Face::Text;
        int align = 0, alignUp = 0, lines = 0;
        bool partsThousands = false, hasTags = true;
        std::string text;
        bool operator==(const Source&) const = default;
    };
    struct PlacedGlyph {
        uint32_t codepoint;
        Face face;
        float size;
        Vec2 pen;
        int style;
    };
    struct TextStyle {
        std::optional<Color> color;
        std::string link;
    };
    struct Layout {
        Source source;
        std::vector<PlacedGlyph> glyphs;
        std::vector<TextStyle> styles;
        Vec2 size;
    };
    friend class Typesetter;

    bool IsUpToDate(const Source& source, float width, float height) const;
    const Layout& LayOut(Layout& layout, float width, float height) const;
    void PaintGlyphs(Painter& painter, Vec2 shift, const Color* only) const;

    bool _hasTags = true;
    mutable Layout _shown, _measured;
};
