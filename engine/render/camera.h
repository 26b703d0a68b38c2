#pragma once

#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"

#include <memory>
#include <optional>

class RenderTarget;

struct PictureRay {
    Vec3 from;
    Vec3 direction;
};

/// What a finished picture goes through on its way to the screen; the canvas isn't part of it.
struct PictureEffect {
    Color tone = {1, 1, 1, 0};  ///< by its opacity, colours give way to their brightness in this one
    float gain = 1;             ///< brightness
    float grain = 0;            ///< noise, 0 to 1
    Vec2 center = {0.5f, 0.5f}; ///< of the round view, as a share of the picture from the lower left
    float radius = 0;           ///< of the view, in heights of the picture; 0: all of it

    FIELDS(tone, gain, grain, center, radius)
};

/// Looks along its z axis. The active one with the highest order draws the picture; one with a target draws that.
class Camera : public Component, public IAnimatable {
public:
    /// The one whose picture is shown; null when there is none.
    static Camera* Main();

    /// From top to bottom. On a screen narrower than 16:9 it grows, so that one sees as much at the sides.
    float FieldOfView() const;
    /// The same on a screen of 16:9.
    float PlainFieldOfView() const { return _fieldOfView; }
    void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
    float Aspect() const;
    Mat4 View() const;
    Mat4 Projection() const;

    /// Pixels of the picture, from its lower left corner; z is the distance along the view, negative behind the camera.
    Vec3 WorldToScreen(Vec3 point) const;
    PictureRay ScreenToRay(Vec2 pixel) const;
    /// Where a ray through the middle of the picture meets the height 0, or a point ahead.
    Vec3 LooksAt() const;

    void SetTarget(std::shared_ptr<RenderTarget> target) { _target = std::move(target); }
    const std::shared_ptr<RenderTarget>& Target() const { return _target; }
    uint32_t LayerMask() const { return _layers; }
    void SetLayerMask(uint32_t layers) { _layers = layers; }

    /// Whom the picture is about. The outline of all that hangs on it shows through whatever covers it.
    void SetSubject(Transform* subject) { _subject = subject; }
    Transform* Subject() const { return _subject.Get(); }
    float opening = 0; ///< radius in units of the round hole around the subject, in scenery that `givesWay` before it; 0: none

    std::optional<PictureEffect> effect; ///< shows only on the screen, not on a target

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

/// Turns its object towards another one in every frame, wherever both go.
class CameraAim : public Component {
public:
    void SetFocus(Transform* focus) { _focus = focus; }

    FIELDS_OF(Component, _focus)

protected:
    void OnLateFrame() override;

private:
    Ref<Transform> _focus;
};
