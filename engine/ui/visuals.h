#pragma once

#include "engine/render/renderer.h"
#include "engine/ui/fonts.h"
#include "engine/ui/widget.h"

#include <functional>
#include <memory>
#include <string>

/// Colours that belong together, by a name of assets/config/styles.json.
struct Style {
    std::string name;
    Color fill, lip;
    std::optional<Color> fillBelow; ///< the lower end of a gradient
    std::optional<Color> edge;
    Color text = Color::Hex(0xFFF0D2);

    FIELDS(name, fill, lip, fillBelow, edge, text)
    static const Style& Get(const std::string& name);
};

/// A rounded rectangle with a lip below it.
class Box : public Widget {
public:
    std::string style = "Tile";
    float radius = 24;
    float lip = 0;           ///< hangs below the rectangle, outside its height
    float edge = 0;          ///< width of a line inside the rim
    std::optional<Color> fill, fillBelow, edgeColor; ///< in place of the style's
    float alpha = 1;         ///< of the fill alone

    /// Down by its lip less 2.
    bool isPressed = false;

    bool GetAnimated(AnimatedProperty property, Color& value) const override;
    bool SetAnimated(AnimatedProperty property, const Color& value) override;

    FIELDS_OF(Widget, style, radius, lip, edge, fill, fillBelow, edgeColor, alpha)

protected:
    void Paint(Painter& painter) const override;
};

/// A line of words that shrinks to 70 % when it is too long, then breaks into lines. Tags: <color=#RRGGBB>, <size=N>, <b>,
/// <link=ADDRESS>; icons stand as <icon=NAME>.
class Text : public Widget {
public:
    Face face = Face::Text;
    float fontSize = 34;
    int align = 0;             ///< -1 left, 0 middle, 1 right
    std::optional<Color> color; ///< else that of the box around it
    float outline = 0;         ///< width of the dark line around the letters
    float shadow = 0;          ///< a dark copy so much lower
    int lines = 2;             ///< at most; 0: as many as needed
    bool isUpper = false;      ///< display text always is

    const std::string& GetText() const { return text; }
    virtual void SetText(std::string value);
    /// The link under a point of the canvas; empty when there is none.
    std::string LinkAt(Vec2 point) const;
    Vec2 PreferredSize(float width) const override;

    bool GetAnimated(AnimatedProperty property, Color& value) const override;
    bool SetAnimated(AnimatedProperty property, const Color& value) override;

    FIELDS_OF(Widget, text, face, fontSize, align, color, outline, shadow, lines, isUpper)

protected:
    void Paint(Painter& painter) const override;
    std::string text;

private:
    struct Run { // letters of one look
        Face face;
        float size; // share of the font size
        std::optional<Color> color;
        std::vector<uint32_t> letters;
        std::string link;
        float width = 0;
    };
    using Line = std::vector<Run>;
    struct Setting {
        std::string text;
        float width = -1, height = -1, scale = -1, size = 0, wide = 0, high = 0;
        std::vector<Line> lines;
    };
    const Setting& Set(float width, float height) const;
    std::vector<Run> Parse() const;
    void PaintLines(Painter& painter, const Setting& setting, Vec2 shift, const Color* only) const;

    mutable Setting _set, _measured;
};

/// An icon (`icon:play`), or a picture that somebody supplies by name.
class Image : public Widget {
public:
    std::string picture;
    std::optional<Color> color;
    float fill = 1;           ///< share that is shown, 0 to 1
    bool isRadial = false;    ///< clockwise from the top, else from the left
    bool isUpward = false;    ///< from below

    void SetPicture(std::string name) { picture = std::move(name); }
    void SetFill(float share) { fill = Clamp01(share); }

    /// Who makes pictures: asked once for each name that is no icon. An empty answer leaves a tile with the name.
    static void SetSource(std::function<std::shared_ptr<RenderTarget>(const std::string& name)> source);

    bool GetAnimated(AnimatedProperty property, Color& value) const override;
    bool SetAnimated(AnimatedProperty property, const Color& value) override;

    FIELDS_OF(Widget, picture, color, fill, isRadial, isUpward)

protected:
    void Paint(Painter& painter) const override;
};

/// A track with a rounded fill that is never narrower than it is high.
class Bar : public Widget {
public:
    float value = 1;
    std::optional<float> second; ///< a longer fill behind the first
    Color color = Color::Hex(0xFF6A13), secondColor = Color::Hex(0x26CF26), track = Color::Hex(0x06191E);

    void SetValue(float share) { value = Clamp01(share); }

    bool GetAnimated(AnimatedProperty property, Color& value) const override;
    bool SetAnimated(AnimatedProperty property, const Color& value) override;

    FIELDS_OF(Widget, value, second, color, secondColor, track)

protected:
    void Paint(Painter& painter) const override;
};

/// A row of teeth along the upper edge, pointing down, or up from the lower one.
class Teeth : public Widget {
public:
    float tooth = 52;
    bool pointsUp = false;
    Color color = Color::Hex(0xFFF0D2);
    FIELDS_OF(Widget, tooth, pointsUp, color)

protected:
    void Paint(Painter& painter) const override;
};

/// Everything below is as opaque as this says, and may be cut off from the pointer.
class OpacityGroup : public Component, public IAnimatable {
public:
    float opacity = 1;
    bool isTouchable = true;
    bool isInteractable = true;

    bool GetAnimated(AnimatedProperty property, Color& value) const override;
    bool SetAnimated(AnimatedProperty property, const Color& value) override;
    FIELDS_OF(Component, opacity, isTouchable, isInteractable)
};

/// What lies outside its widget isn't drawn and can't be touched.
class Mask : public Component {
public:
    FIELDS_OF(Component)
};
