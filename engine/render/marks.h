#pragma once

#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"

#include <functional>
#include <optional>

/// Flat light and shade without a texture.
ENUM(MarkShape, Disc, SoftDisc, Ring, Halo, Bar)

struct Mark {
    MarkShape shape = MarkShape::Disc;
    Vec3 center;
    Vec3 right = {1, 0, 0}, up = {0, 0, 1}; ///< half the width and the height
    Color color;
    float width = 0.1f; ///< of a ring: share of the radius
    bool adds = false;  ///< adds light instead of covering
    int order = 0;      ///< higher ones lie above; nothing in the world hides those above 0
};

/// Lies on the ground below its object, or faces the camera.
class GroundMark : public Component, public IAnimatable {
public:
    MarkShape shape = MarkShape::Disc;
    float radius = 1;
    Color color = {1, 1, 1, 0.6f};
    float width = 0.1f;
    float height = 0.05f; ///< above the ground
    bool adds = false;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, shape, radius, color, width, height, adds)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// Two long edges that follow something: tyre marks, turbo light, the path of a bullet.
class Trail : public Component {
public:
    bool isEmitting = true;
    float width = 0.26f;
    float length = 7; ///< units until it has faded
    Color color = Color::Hex(0x2A2030, 0.5f);
    bool adds = false;
    bool isFlat = true; ///< lies on the ground; else it faces the camera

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
        bool cut; // nothing between this one and the next
    };
    Point _points[Capacity]; // the newest last
    int _count = 0;
};

/// Lines between points in its object's space, as flat ribbons that face the camera.
class LineRenderer : public Component {
public:
    std::vector<Vec3> points;
    float width = 0.1f;
    Color color;
    bool adds = false;
    bool isLoop = false;
    bool isLight = false;    ///< a beam: soft at its edges, fades to its last point
    float widthAtEnd = 0.1f; ///< of a beam
    float lightAtEnd = 0;    ///< of a beam, as a share: above 0 where something stops it

    FIELDS_OF(Component, points, width, color, adds, isLoop, isLight, widthAtEnd, lightAtEnd)

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// What blasts and eaten cars leave on the ground of their scene. The newest ones stay for a while, so that one sees where a
/// fight was.
class Stains : public Component {
public:
    /// Where one of that radius lies below a point, its y axis upright on the ground; it may make it smaller. None where nothing can
    /// lie. Without it the ground is flat.
    std::function<std::optional<Pose>(Vec3 point, float& radius)> findGround;

    FIELDS_OF(Component)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Splash;
    friend struct StainDrawing;
    struct Stain {
        Pose place;
        float radius = 0;
        Color color;
        double since = 0;
    };
    Stain _stains[24];
    size_t _next = 0;
};

/// Leaves a stain below its object whenever that appears.
class Splash : public Component {
public:
    float radius = 1;
    Color color = Color::Hex(0x2A2030, 0.4f);

    FIELDS_OF(Component, radius, color)

protected:
    void OnEnabled() override { _isNew = true; }
    void OnLateFrame() override;

private:
    bool _isNew = false;
};
