#pragma once

#include "engine/scene/scene_object.h"

#include <string>

class Camera;

/// Sunlight, and ambient light from above and below. Colors are sRGB; the strengths multiply them in linear space.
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

/// Sky and skyline above the horizon, in the style of cut paper. Only cut scenes look that high. Angles in degrees.
struct Heavens {
    Color disc = Color::Hex(0xFFF3D0); ///< the sun or moon, with halos around it, in the direction that the light comes from
    float discSize = 7, discHeight = 11;
    float stars = 0;              ///< brightness, 0 to 1
    Color clouds = {1, 1, 1, 0};  ///< alpha 0: none
    Color skyline = {0, 0, 0, 0}; ///< two rows of silhouettes; alpha 0: none
    float width = 8, height = 7;  ///< size of the largest silhouettes
    float slope = 3;              ///< shape of the silhouettes: 1 peaks and firs, 3 mesas, 50 houses
    Color windows = {1, 1, 1, 0}; ///< lit windows in the skyline; alpha 0: none

    bool operator==(const Heavens&) const = default;
    FIELDS(disc, discSize, discHeight, stars, clouds, skyline, width, height, slope, windows)
};

/// Leaves, sand or fireflies that drift around `Atmosphere::Focus`.
struct Air {
    int count = 24;
    bool isLight = false; ///< glowing sparks that come and go; otherwise tumbling flakes
    float size = 0.2f;
    Color color, colorTo; ///< each particle has a color between these two
    Vec3 wind;            ///< units per second
    float sway = 0.5f;    ///< units to each side

    bool operator==(const Air&) const = default;
    FIELDS(count, isLight, size, color, colorTo, wind, sway)
};

/// An environment: light, fog, outlines and sky. One row of places.json.
struct Place {
    std::string name;
    LightSet scenery;
    std::optional<LightSet> movers; ///< for dynamic objects, if they are lit differently
    float yaw = 118, pitch = 50;    ///< direction of the sunlight, in degrees
    Color fog = Color::Hex(0xA9B3D8);
    float fogFrom = 17, fogTo = 34; ///< distances from `Atmosphere::Focus`, along the ground
    Color ink = Color::Hex(0x1B1430);
    float inkWidth = 0.0022f; ///< outline width, as a fraction of the image height
    Color sky = Color::Hex(0xA9B3D8);
    Color skyBelow = Color::Hex(0xA9B3D8);
    std::optional<Heavens> heavens;    ///< if set, the sky's gradient starts at the horizon, not at the image's lower edge
    float shadowWidth = 38;            ///< width of the area around `Atmosphere::Focus` that has shadows
    float shadowStrength = 1;          ///< fraction of the sunlight that shadows block
    Color dust = Color::Hex(0xEFE6D2); ///< color of the dust that wheels raise
    std::optional<Air> air;

    bool operator==(const Place&) const = default;
    FIELDS(name, scenery, movers, yaw, pitch, fog, fogFrom, fogTo, ink, inkWidth, sky, skyBelow, heavens, shadowWidth, shadowStrength, dust, air)
};

/// Sets the environment: light, fog and sky. If several are active, the last one enabled is used.
class Atmosphere : public Component {
public:
    /// The environment in use; a default if no atmosphere is active.
    static const Place& Current();
    /// The center of fog and shadows: the transform given to `SetFocus`, otherwise the point on the ground that the camera looks at.
    static Vec3 Focus();
    /// The sky above the horizon. Null if the camera looks too far down to see it, or if the environment has none.
    static const Heavens* HeavensSeenBy(const Camera& camera);

    /// Switches to another row of places.json. If `hour` is given, such as "night", also applies the row's changes for that time of
    /// day.
    void SetPlace(const std::string& place, const std::string& hour = "");
    /// Returns the environment, which can be changed at any time, even before the scene runs.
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

    std::string _place; // a row of assets/config/places.json; empty: default light
    Place _light;
    bool _isRead = false;
    Ref<Transform> _focus;
};
