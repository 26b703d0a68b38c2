#pragma once

#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/fonts.h"

class Camera;
class Widget;

/// Put this on a half-transparent panel, so that texts and bars of the 3D world fade out behind it instead of showing through.
class HidesWorldTexts : public Component {
public:
    /// Returns the opacity for something flat at `center` that faces the camera. `halfSize` is half its width and height, in units.
    static float OpacityBehind(const Camera& camera, Vec3 center, Vec2 halfSize);
    FIELDS_OF(Component)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Widget* _widget = nullptr;
};

/// A line of text or an icon in the 3D world.
class WorldText : public Component, public IAnimatable {
public:
    std::string text; ///< with Face::Icon: the name of an icon
    Face face = Face::Display;
    float size = 0.6f; ///< units
    int align = 0;     ///< the text begins at its object (-1), is centered on it (0) or ends there (1)
    Color color;
    std::optional<Color> edge = Color::Hex(0x2A2438); ///< color of the outline; empty: none
    Vec2 shift;                                       ///< units to the right and up on the screen
    bool isFlat = false;                              ///< lies in the object's x-z plane; otherwise it faces the camera
    int order = 12;                                   ///< see `Mark::order`; 12 draws the text over health bars
    bool givesWay = false;                            ///< fades out over the camera's subject and behind `HidesWorldTexts`
    float opacity = 1;                                ///< multiplies the opacity of `color`

    /// Returns the part of the screen, in pixels, that the text and a small margin take up if it faces the camera.
    Rect AreaOnScreen(const Camera& camera) const;
    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, text, face, size, align, color, edge, shift, isFlat, order, givesWay)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};
