#pragma once

#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"

#include <functional>
#include <optional>

/// Flat shapes for light and shadow, drawn without textures.
ENUM(MarkShape, Disc, SoftDisc, Ring, Halo, Bar, Splat)

struct Mark {
    MarkShape shape = MarkShape::Disc;
    Vec3 center;
    Vec3 right = {1, 0, 0}, up = {0, 0, 1}; ///< from the center to the edges
    Color color;
    /// Ring: line width, as a fraction of the radius. Bar: roundness of its corners, 0 to 1. Splat: any number from 0 to 1; each has its
    /// own outline.
    float width = 0.1f;
    bool adds = false; ///< blends additively
    int order = 0;     ///< marks of a higher order are drawn on top; marks above 0 are never hidden by objects
};

/// A flat mark at its object's position, horizontal unless it `tilts`; a `Halo` faces the camera.
class GroundMark : public Component, public IAnimatable {
public:
    MarkShape shape = MarkShape::Disc;
    float radius = 1;
    Color color = {1, 1, 1, 0.6f};
    float width = 0.1f;
    float height = 0.05f; ///< above the object's position
    bool adds = false;
    bool tilts = false; ///< rotates with its object, for example on a ramp

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, shape, radius, color, width, height, adds, tilts)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// A ribbon behind a moving object: tire marks, turbo light, the path of a bullet.
class Trail : public Component {
public:
    bool isEmitting = true;
    float width = 0.26f;
    float length = 7; ///< in units; the trail fades out toward its end
    Color color = Color::Hex(0x2A2030, 0.5f);
    bool adds = false;
    bool isFlat = true; ///< parallel to the ground; otherwise it faces the camera

    void Clear() { _count = 0; }

    FIELDS_OF(Component, isEmitting, width, length, color, adds, isFlat)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;

private:
    friend class RenderList;
    static constexpr int Capacity = 48;
    struct Point {
        Vec3 position;
        bool cut; // no ribbon between this point and the next
    };
    Point _points[Capacity]; // the newest last
    int _count = 0;
};

/// Draws a line through points in local space, as a flat ribbon that faces the camera.
class LineRenderer : public Component {
public:
    std::vector<Vec3> points;
    float width = 0.1f;
    Color color;
    bool adds = false;
    bool isLoop = false;
    bool isLight = false;    ///< a light beam: soft at its edges, fades toward its last point
    float widthAtEnd = 0.1f; ///< for a light beam only
    float lightAtEnd = 0;    ///< for a light beam only: brightness at its last point, 0 to 1; set this above 0 if an obstacle ends the beam early

    FIELDS_OF(Component, points, width, color, adds, isLoop, isLight, widthAtEnd, lightAtEnd)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Stains that explosions and eaten cars leave on the ground. They fade after a while. A new stain replaces those that it touches, so
/// that even a long fight doesn't cover the ground.
class Stains : public Component {
public:
    /// Returns the pose of a stain on the ground below a point, with y along the ground's normal. May reduce the radius; returns
    /// nothing where no stain fits. If unset, the ground is assumed to be flat.
    std::function<std::optional<Pose>(Vec3 point, float& radius)> findGround;

    FIELDS_OF(Component)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Splash;
    friend struct StainDrawing;
    struct Stain {
        Pose pose;
        float radius = 0;
        Color color;
        double since = 0;
    };
    Stain _stains[24];
    size_t _next = 0;
};

/// Leaves a stain below its object each time the object becomes active.
class Splash : public Component {
public:
    float radius = 1.5f;
    Color color = Color::Hex(0x2A2030, 0.4f);

    FIELDS_OF(Component, radius, color)

protected:
    void OnEnabled() override { _isNew = true; }
    void OnLateFrame() override;

private:
    bool _isNew = false;
};
