#pragma once

#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/fonts.h"

class Camera;

/// Units on the picture from a place up to where the HUD begins; 0 behind it.
float RoomBelowHud(const Camera& camera, Vec3 place);

/// A line of text or an icon in the world, its middle where the object is.
class WorldText : public Component, public IAnimatable {
public:
    std::string text; ///< of the icon face: the name of an icon
    Face face = Face::Display;
    float size = 0.6f; ///< units
    Color color;
    std::optional<Color> edge = Color::Hex(0x2A2438); ///< a line around the letters
    Vec2 shift;                                       ///< units to the right and up on the picture
    float sinks = 0;                                  ///< units that it may come down by, rather than stand behind the HUD
    bool isFlat = false;                              ///< in the object's own plane, read along its z axis; else it faces the camera
    int order = 12;                                   ///< as a mark's: above bars; at 0 the world can hide it

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, text, face, size, color, edge, shift, sinks, isFlat, order)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};
