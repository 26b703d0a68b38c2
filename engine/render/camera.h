#pragma once

#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"

#include <memory>
#include <optional>

class RenderTarget;

struct ScreenRay {
    Vec3 from;
    Vec3 direction;
};

/// Post-processing of the 3D image. The canvas isn't affected.
struct PostProcessing {
    Color tone = {1, 1, 1, 0};  ///< tints the image; alpha 0: not at all, 1: leaves only shades of this color
    float gain = 1;             ///< brightness
    float grain = 0;            ///< noise, 0 to 1
    Vec2 center = {0.5f, 0.5f}; ///< center of the circle that stays visible, as a fraction of the image from its lower left corner
    float radius = 0;           ///< radius of that circle, in image heights; 0: everything is visible

    FIELDS(tone, gain, grain, center, radius)
};

/// Looks along its z axis. The active camera with the highest order draws the frame. A camera with a render target draws only into its
/// target.
class Camera : public Component, public IAnimatable {
public:
    /// The camera that draws the frame; null if there is none.
    static Camera* Main();

    /// The vertical field of view, in degrees. In windows narrower than 16:9 it is larger, so that they show as much at the sides as a
    /// 16:9 window; only tall portrait windows show less.
    float FieldOfView() const;
    /// The vertical field of view in a 16:9 window, whatever the real window's shape.
    float LandscapeFieldOfView() const { return _fieldOfView; }
    void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
    float Aspect() const;
    Mat4 View() const;
    Mat4 Projection() const;

    /// Returns x and y in pixels from the lower left corner of the image; z is the view depth, negative behind the camera.
    Vec3 WorldToScreen(Vec3 point) const;
    /// Returns the part of the image, in pixels, that something flat takes up if it faces the camera. `halfSize` is in units.
    Rect AreaOnScreen(Vec3 center, Vec2 halfSize) const;
    ScreenRay ScreenToRay(Vec2 pixel) const;
    /// The point on the ground plane (height 0) at the center of the image, or a point ahead if the camera doesn't look down.
    Vec3 PointOnGround() const;

    void SetTarget(std::shared_ptr<RenderTarget> target) { _target = std::move(target); }
    const std::shared_ptr<RenderTarget>& Target() const { return _target; }
    uint32_t LayerMask() const { return _layers; }
    void SetLayerMask(uint32_t layers) { _layers = layers; }

    /// The main object in view, such as the player's car. While a moving object covers its center, its outline, children included, shows
    /// through.
    void SetSubject(Transform* subject) { _subject = subject; }
    Transform* Subject() const { return _subject.Get(); }
    float cutawayRadius = 0; ///< radius, in units, of the round hole cut into `isCutAway` meshes in front of the subject; 0: none

    std::optional<PostProcessing> effect; ///< applied in the window only, not to render targets

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, _fieldOfView, _near, _far, _order)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    float _fieldOfView = 50;
    float _near = 0.3f, _far = 150;
    int _order = 0;
    uint32_t _layers = ~0u;
    std::shared_ptr<RenderTarget> _target;
    Ref<Transform> _subject;
};

/// Keeps its object pointed at another one.
class CameraAim : public Component {
public:
    void SetFocus(Transform* focus) { _focus = focus; }

    FIELDS_OF(Component, _focus)

protected:
    void OnLateFrame() override;

private:
    Ref<Transform> _focus;
};
