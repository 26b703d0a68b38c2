#pragma once

#include "engine/render/renderer.h"
#include "engine/ui/widget.h"

#include <memory>
#include <vector>

class Camera;

/// Shows what a camera of the scene sees, in place of the whole picture. Without one it shows the target that it was given. What
/// lies beside the camera as "Light" is on only while the view is drawn, so it can have an Atmosphere of its own.
class ModelView : public Widget {
public:
    bool isLive = true; ///< draws every picture anew; otherwise once, and again after `Refresh`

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

/// Covers everything below it; a press on it can close what it stands behind. May leave a hole for something to be pressed.
class Shade : public Widget {
public:
    Color color = Color::Hex(0x06191E, 0.74f);
    Ref<Widget> hole;
    float holeRadius = 28;

    Shade();
    bool Contains(Vec2 point, Vec2 slack = {}) const override;
    FIELDS_OF(Widget, color, holeRadius)

protected:
    void OnEnabled() override; ///< a child called "Hole" makes one
    void Paint(Painter& painter) const override;
};

/// Two bands over the full width whose teeth point at each other.
class Jaws : public Widget {
public:
    float upper = 168, lower = 150; ///< height of the bands at rest
    float tooth = 150;
    float bite = 0; ///< 0 at rest, 1 shut: nothing is seen any more
    Color color = Color::Hex(0xFF6A13), teeth = Color::Hex(0xFFF0D2);

    bool Animate(AnimatedProperty property, AnimatedValue& value) override; ///< Fill is the bite
    FIELDS_OF(Widget, upper, lower, tooth, bite, color, teeth)

    Jaws() { anchor = Anchor::Fill; }

protected:
    void Paint(Painter& painter) const override;
};

/// Little squares that fly out: something was won.
class CanvasParticles : public Widget {
public:
    std::vector<Color> colors = {Color::Hex(0xFFD21F)};
    int count = 8;
    float square = 20, speed = 500, life = 0.5f;
    float fall = 0;      ///< how fast they are drawn down, units a second, each second
    bool isRain = false; ///< they come from all along the upper edge
    bool whirls = false; ///< they circle around it until it is switched off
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
