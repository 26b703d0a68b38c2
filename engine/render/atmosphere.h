#pragma once

#include "engine/scene/scene_object.h"

#include <string>

/// One set of lights. Colours as a person writes them; `strength` multiplies their linear light.
struct LightSet {
    Color sun = Color::Hex(0xFFD49A);
    float sunStrength = 1.2f;
    Color above = Color::Hex(0x8398F0);
    float aboveStrength = 0.6f;
    Color below = Color::Hex(0xC8A0A8);
    float belowStrength = 0.6f;

    bool operator==(const LightSet&) const = default;
    FIELDS(sun, sunStrength, above, aboveStrength, below, belowStrength)
};

/// What stands above the horizon, cut from paper. Only films look that high. Angles in degrees.
struct Heavens {
    Color disc = Color::Hex(0xFFF3D0); ///< the sun or the moon, with rings of light around it; it stands where the light comes from
    float discSize = 7, discHeight = 11;
    float stars = 0;              ///< 0 to 1
    Color clouds = {1, 1, 1, 0};  ///< none without opacity
    Color skyline = {0, 0, 0, 0}; ///< two rows of silhouettes; none without opacity
    float width = 8, height = 7;  ///< of the largest of them
    float slope = 3;              ///< 1: peaks and firs; 3: mesas; 50: houses
    Color windows = {1, 1, 1, 0}; ///< that are lit

    bool operator==(const Heavens&) const = default;
    FIELDS(disc, discSize, discHeight, stars, clouds, skyline, width, height, slope, windows)
};

/// Leaves, sand or fireflies around the focus.
struct Air {
    int count = 24;
    bool isLight = false; ///< sparks that glow and go out; else flakes that tumble
    float size = 0.2f;
    Color color, colorTo; ///< each has one between them
    Vec3 wind;            ///< units a second
    float sway = 0.5f;    ///< units to each side

    bool operator==(const Air&) const = default;
    FIELDS(count, isLight, size, color, colorTo, wind, sway)
};

/// The light, the fog and the ink of a place.
struct Place {
    std::string name;
    LightSet scenery;
    std::optional<LightSet> movers; ///< what moves, if it needs a light of its own
    float yaw = 118, pitch = 50;    ///< of the sunlight's way
    Color fog = Color::Hex(0xA9B3D8);
    float fogFrom = 17, fogTo = 34; ///< on the ground, from the focus
    Color ink = Color::Hex(0x1B1430);
    float inkWidth = 0.0022f; ///< of the picture's height
    Color sky = Color::Hex(0xA9B3D8);
    Color skyBelow = Color::Hex(0xA9B3D8);
    std::optional<Heavens> heavens;    ///< the sky then begins at the horizon, not at the picture's lower edge
    float shadowWidth = 38;            ///< units around the focus that get shadows
    float shadowStrength = 1;          ///< 0 to 1: how much of the sun they take
    Color dust = Color::Hex(0xEFE6D2); ///< what wheels whirl up
    std::optional<Air> air;

    bool operator==(const Place&) const = default;
    FIELDS(name, scenery, movers, yaw, pitch, fog, fogFrom, fogTo, ink, inkWidth, sky, skyBelow, heavens, shadowWidth, shadowStrength, dust, air)
};

/// Lights its scene. The newest one that is active counts.
class Atmosphere : public Component {
public:
    /// What is used now; a default when no scene has one.
    static const Place& Current();
    /// Where fog and shadows are centred: the given transform, else what the camera looks at on the ground.
    static Vec3 Focus();

    /// Another row of places.json, and what differs there at that hour, if it knows any.
    void SetPlace(const std::string& place, const std::string& hour = "");
    /// May be changed at any time, before its scene runs, too.
    Place& GetPlace() {
        Read();
        return _light;
    }
    void SetFocus(Transform* focus) { _focus = focus; }

    FIELDS_OF(Component, _place, _focus)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Read();

    std::string _place; // a row of assets/config/places.json; a plain light without one
    Place _light;
    bool _isRead = false;
    Ref<Transform> _focus;
};
