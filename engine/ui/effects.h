#pragma once

#include "engine/render/renderer.h"
#include "engine/ui/widget.h"

#include <memory>
#include <vector>

class Camera;

/// Shows what a camera of the scene sees; that camera no longer draws to the screen. Without a camera it shows the target from
/// `SetTarget`. An object "Light" beside the camera is active only while the view is drawn, so it can have its own Atmosphere.
class ModelView : public Widget {
public:
    bool isLive = true; ///< redraws every frame; otherwise once, and again after `Refresh`

    void SetTarget(std::shared_ptr<RenderTarget> target) { _target = std::move(target); }
    void SetCamera(Camera* camera);
    void Refresh() { _isDrawn = false; }

    FIELDS_OF(Widget, isLive, _camera)

protected:
    void OnEnabled() override;
    void Paint(Painter& painter) const override;

private:
    Ref<Camera> _camera;
    Ref<SceneObject> _light;
    mutable std::shared_ptr<RenderTarget> _target;
    mutable bool _isDrawn = false;
};

/// The dimmed backdrop of a window. It covers everything below, and pressing it can close the window. It may have a hole, through
/// which something else can be pressed.
class Shade : public Widget {
public:
    Color color = Color::Hex(0x06191E, 0.74f);
    Ref<Widget> hole;
    float holeRadius = 28;

    Shade();
    bool Contains(Vec2 point, Vec2 slack = {}) const override;
    FIELDS_OF(Widget, color, holeRadius)

protected:
    void OnEnabled() override; ///< uses a child called "Hole", if there is one
    void Paint(Painter& painter) const override;
};

/// Two bands across the full width, at the top and the bottom, whose teeth point at each other.
class Jaws : public Widget {
public:
    float upper = 168, lower = 150; ///< height of the bands when open
    float tooth = 150;
    float bite = 0; ///< 0 open, 1 shut: covers the whole screen
    Color color = Color::Hex(0xFF6A13), teeth = Color::Hex(0xFFF0D2);

    bool Animate(AnimatedProperty property, AnimatedValue& value) override; ///< `AnimatedProperty::Fill` sets `bite`
    FIELDS_OF(Widget, upper, lower, tooth, bite, color, teeth)

    Jaws() { anchor = Anchor::Fill; }

protected:
    void Paint(Painter& painter) const override;
};

/// A burst of small squares that celebrates a win or a reward.
class CanvasParticles : public Widget {
public:
    std::vector<Color> colors = {Color::Hex(0xFFD21F)};
    int count = 8;
    float square = 20, speed = 500, life = 0.5f;
    float fall = 0;      ///< downward acceleration, units per second squared
    bool isRain = false; ///< particles fall from the whole upper edge
    bool whirls = false; ///< particles circle around the widget until it is disabled
    bool playsOnEnable = false;

    void Play();
    bool IsPlaying() const { return _age >= 0; }
    FIELDS_OF(Widget, colors, count, square, speed, life, fall, isRain, whirls, playsOnEnable)
    METHODS_OF(Widget, Play)

protected:
    void OnEnabled() override;
    void OnFrame() override;
    void Paint(Painter& painter) const override;

private:
    void PaintWhirl(Painter& painter) const;

    float _age = -1;
    uint32_t _seed = 0; // each burst looks different
};
