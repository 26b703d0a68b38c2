#pragma once

#include "engine/ui/painter.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

class RenderTarget;

/// A named set of colors from assets/config/styles.json.
struct Style {
    std::string name;
    Color fill, lip;
    std::optional<Color> fillBelow; ///< lower color of a gradient
    std::optional<Color> edge;
    Color text = Color::Hex(0xFFF0D2);
    bool isMain = false;  ///< for the main button of a screen, which the Return key presses
    bool isFirst = false; ///< of several main buttons, the Return key presses this one

    FIELDS(name, fill, lip, fillBelow, edge, text, isMain, isFirst)
    static const Style& Get(const std::string& name);
};

/// A rounded rectangle with a lip below it, which makes it look raised.
class Box : public Widget {
public:
    std::string style = "Tile";
    float radius = 24;
    Corners corners = Corners::All;                  ///< which corners are rounded
    float lip = 0;                                   ///< height of the raised edge below the box; not part of the widget's height
    float edge = 0;                                  ///< width of the border, inside the rectangle
    std::optional<Color> fill, fillBelow, edgeColor; ///< replace the colors of the style
    float alpha = 1;                                 ///< opacity of the fill and the lip, but not of the border
    float pressed = 0;                               ///< 0 up, 1 pressed down; set by the button on the same object
    bool isUnderMouse = false;                       ///< if true, the box is drawn a little lighter

    const Style& GetStyle() const;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Widget, style, radius, corners, lip, edge, fill, fillBelow, edgeColor, alpha, pressed)

protected:
    void Paint(Painter& painter) const override;
    const Color* ContentColor() const override { return &GetStyle().text; }
    float PressOffset() const override { return pressed * (lip > 2 ? lip - 2 : 4); }

private:
    mutable const Style* _known = nullptr;
};

/// Shows an icon (`icon:play`), a plain `disc` or `box`, a model from the side (`model:beetle`) or the front (`front:beetle`), or an
/// image supplied by the function set with `SetSource`.
class Image : public Widget {
public:
    std::string picture;
    std::optional<Color> color;
    float fill = 1;        ///< fraction shown, 0 to 1
    bool isRadial = false; ///< `fill` goes clockwise from the top instead of from the left
    bool isUpward = false; ///< `fill` goes from the bottom up

    void SetPicture(std::string name) { picture = std::move(name); }
    /// True if the image shows a model. Models have empty space around them, so callers enlarge them to match icons.
    bool IsModel() const { return picture.starts_with("model:") || picture.starts_with("front:"); }
    void SetFill(float fraction) { fill = Clamp01(fraction); }
    /// False while the image is still being made: models take a few frames, and longer on a busy computer.
    bool IsDrawn() const;

    /// Sets the function that supplies the images that aren't built in. It is called once for each name, and again if the GPU has lost
    /// the image. If it returns null, the name is shown as text.
    static void SetSource(std::function<std::shared_ptr<RenderTarget>(const std::string& name)> source);

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Widget, picture, color, fill, isRadial, isUpward)

protected:
    void Paint(Painter& painter) const override;

private:
    /// The cached result of looking up `picture`.
    struct Known {
        std::string name;
        int revision = -1;
        uint32_t icon = 0;
        std::shared_ptr<RenderTarget> target;
    };
    void PaintName(Painter& painter) const;
    mutable Known _known;
};

/// A progress bar, whose rounded fill is never narrower than it is high.
class Bar : public Widget {
public:
    float value = 1;
    std::optional<float> second; ///< a second, longer fill behind the first
    Color color = Color::Hex(0xFF6A13), secondColor = Color::Hex(0x26CF26), track = Color::Hex(0x06191E);
    float edge = 0;     ///< width of the track's border around the fill
    float glide = 0.3f; ///< seconds to animate to a new value; 0: shows it immediately

    void SetValue(float fraction) { value = Clamp01(fraction); }

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Widget, value, second, color, secondColor, track, edge, glide)

protected:
    void OnEnabled() override { _hasShown = false; }
    void OnFrame() override;
    void Paint(Painter& painter) const override;

private:
    float _shown = 0, _from = 0, _to = 0, _time = 0;
    bool _hasShown = false;
};

/// A row of teeth that hang from the upper edge or stand on the lower one.
class Teeth : public Widget {
public:
    float tooth = 52;
    bool pointsUp = false;
    bool isFull = false; ///< covers the full width, with teeth cut off at both ends
    int count = 0;       ///< number of separate teeth, e.g. one for each tier of an item; 0: a jaw with as many teeth as fit
    Color color = Color::Hex(0xFFF0D2);
    FIELDS_OF(Widget, tooth, pointsUp, isFull, count, color)

    /// Draws the teeth of a jaw from `left` to `right`, with the jaw's edge at height `y`.
    static void PaintJaw(Painter& painter, float left, float right, float y, float tooth, bool pointsUp, bool isFull, Color color);

protected:
    void Paint(Painter& painter) const override;
    Vec2 Measure(float width) const override;
};

/// Changes the opacity of its object and all children, and can make them ignore touches.
class OpacityGroup : public Component, public IAnimatable {
public:
    float opacity = 1;
    bool isTouchable = true;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;
    FIELDS_OF(Component, opacity, isTouchable)
};

/// Clips child widgets to its object's widget: parts outside aren't drawn and can't be touched.
class Mask : public Component {
public:
    FIELDS_OF(Component)
};
