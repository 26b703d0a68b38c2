#pragma once

#include "engine/ui/fonts.h"
#include "engine/ui/widget.h"

#include <optional>
#include <string>
#include <vector>

/// Words; the display face writes them in capitals, but for units: "6 s". A line that is too long shrinks to 70 %, then breaks
/// into two; with `lines` 0 or above 2 it breaks first. Lines get about the same length, but not those at a side that may be as
/// many as they like. Tags: <color=#RRGGBB>, <size=N>, <b>, <link=ADDRESS>; icons stand as <icon=NAME>.
class Text : public Widget {
public:
    Face face = Face::Text;
    float fontSize = 34;
    int align = 0;               ///< -1 left, 0 middle, 1 right
    int alignUp = 0;             ///< 1 top, 0 middle, -1 bottom
    std::optional<Color> color;  ///< else that of the box around it
    float outline = 0;           ///< width of the dark line around the letters
    float shadow = 0;            ///< a dark copy so much lower
    int lines = 2;               ///< at most; 0: as many as needed
    float widest = 0;            ///< where a group gives it as much room as it likes; 0: no limit
    bool partsThousands = false; ///< by a thin gap
    bool hidesLast = false;      ///< the last letter only keeps its place, like a caret that blinks

    const std::string& GetText() const { return text; }
    virtual void SetText(std::string value) {
        text = std::move(value);
        _hasTags = true;
    }
    /// What somebody has typed stands as it is.
    void SetTypedText(std::string value) {
        text = std::move(value);
        _hasTags = false;
    }
    /// The link under a point of the canvas; empty when there is none.
    std::string LinkAt(Vec2 point) const;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Widget, text, face, fontSize, align, alignUp, color, outline, shadow, lines, widest, partsThousands)

protected:
    void Paint(Painter& painter) const override;
    Vec2 Measure(float width) const override;
    std::string text;

private:
    /// What the placed letters were made from.
    struct Source {
        float width = -1, height = -1, fontSize = 0;
        Face face = Face::Text;
        int align = 0, alignUp = 0, lines = 0;
        bool partsThousands = false, hasTags = true;
        std::string text;
        bool operator==(const Source&) const = default;
    };
    struct Letter {
        uint32_t letter;
        Face face;
        float size;
        Vec2 pen;
        int look;
    };
    struct Look {
        std::optional<Color> color;
        std::string link;
    };
    struct Setting {
        Source source;
        std::vector<Letter> letters;
        std::vector<Look> looks;
        Vec2 size;
    };
    friend class Typesetter;

    bool IsFresh(const Source& source, float width, float height) const;
    const Setting& Set(Setting& setting, float width, float height) const;
    void PaintLetters(Painter& painter, Vec2 shift, const Color* only) const;

    bool _hasTags = true;
    mutable Setting _shown, _measured;
};
