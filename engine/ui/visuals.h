#pragma once

#include "engine/ui/painter.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

class RenderTarget;

/// Colours that belong together, by a name of assets/config/styles.json.
struct Style {
    std::string name;
    Color fill, lip;
    std::optional<Color> fillBelow; ///< the lower end of a gradient
    std::optional<Color> edge;
    Color text = Color::Hex(0xFFF0D2);
    bool isMain = false; ///< buttons that wear it are what their screen is for: the return key presses them

    FIELDS(name, fill, lip, fillBelow, edge, text, isMain)
    static const Style& Get(const std::string& name);
};

/// A rounded rectangle with a lip below it.
class Box : public Widget {
public:
    std::string style = "Tile";
    float radius = 24;
    Corners corners = Corners::All;                  ///< those that are round
    float lip = 0;                                   ///< hangs below the rectangle, outside its height
    float edge = 0;                                  ///< width of a line inside the rim
    std::optional<Color> fill, fillBelow, edgeColor; ///< in place of the style's
    float alpha = 1;                                 ///< of the fill alone
    float pressed = 0;                               ///< 0 up, 1 down by its lip less 2, or a little without one; a button writes it
    bool isUnderMouse = false;                       ///< then it's a little lighter

    const Style& GetStyle() const;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Widget, style, radius, corners, lip, edge, fill, fillBelow, edgeColor, alpha, pressed)

protected:
    void Paint(Painter& painter) const override;
    const Color* Ink() const override { return &GetStyle().text; }
    float Sunk() const override { return pressed * (lip > 2 ? lip - 2 : 4); }

private:
    mutable const Style* _known = nullptr;
};

/// An icon (`icon:play`), a plain `disc` or `box`, a model (`model:beetle`, or `front:beetle` for an avatar), or a picture that
/// somebody supplies by name.
class Image : public Widget {
public:
    std::string picture;
    std::optional<Color> color;
    float fill = 1;        ///< share that is shown, 0 to 1
    bool isRadial = false; ///< clockwise from the top, else from the left
    bool isUpward = false; ///< from below

    void SetPicture(std::string name) { picture = std::move(name); }
    /// Models have air around them: what stands beside icons should be a third larger.
    bool IsModel() const { return picture.starts_with("model:") || picture.starts_with("front:"); }
    void SetFill(float share) { fill = Clamp01(share); }
    /// Whether nothing of it is still to come: models take a few frames, and longer on a busy machine.
    bool IsDrawn() const;

    /// Who makes pictures: asked once for each name that is no icon. An empty answer leaves a tile with the name.
    static void SetSource(std::function<std::shared_ptr<RenderTarget>(const std::string& name)> source);

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Widget, picture, color, fill, isRadial, isUpward)

protected:
    void Paint(Painter& painter) const override;

private:
    /// What a name means, looked up once.
    struct Known {
        std::string name;
        int revision = -1;
        uint32_t icon = 0;
        std::shared_ptr<RenderTarget> target;
    };
    void PaintName(Painter& painter) const;
    mutable Known _known;
};

/// A track with a rounded fill that is never narrower than it is high.
class Bar : public Widget {
public:
    float value = 1;
    std::optional<float> second; ///< a longer fill behind the first
    Color color = Color::Hex(0xFF6A13), secondColor = Color::Hex(0x26CF26), track = Color::Hex(0x06191E);
    float edge = 0;     ///< of the track around the fill
    float glide = 0.3f; ///< seconds to a new value; 0: at once

    void SetValue(float share) { value = Clamp01(share); }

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

/// A row of teeth that hang from the upper edge, or stand on the lower one.
class Teeth : public Widget {
public:
    float tooth = 52;
    bool pointsUp = false;
    bool isFull = false; ///< from edge to edge, cut off there
    int count = 0;       ///< so many whole ones, as the mark of a tier; 0: a jaw, as many as fit
    Color color = Color::Hex(0xFFF0D2);
    FIELDS_OF(Widget, tooth, pointsUp, isFull, count, color)

    /// Along the edge of a jaw from `left` to `right` at the height `y`.
    static void PaintJaw(Painter& painter, float left, float right, float y, float tooth, bool pointsUp, bool isFull, Color color);

protected:
    void Paint(Painter& painter) const override;
    Vec2 Measure(float width) const override;
};

/// Everything below is as opaque as this says, and may be cut off from the pointer.
class OpacityGroup : public Component, public IAnimatable {
public:
    float opacity = 1;
    bool isTouchable = true;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;
    FIELDS_OF(Component, opacity, isTouchable)
};

/// What lies outside its widget isn't drawn and can't be touched.
class Mask : public Component {
public:
    FIELDS_OF(Component)
};
