#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/camera.h"
#include "game/foundation/instances.h"

class LineRenderer;
class MeshRenderer;

/// A mark, a picture or a text that flickers: its opacity glides from one chance value to the next.
class RandomizerAlphaRange : public Component {
public:
    float minAlpha = 0.1f, maxAlpha = 0.9f, speedChange = 1;
    FIELDS_OF(Component, minAlpha, maxAlpha, speedChange)

protected:
    void OnFirstFrame() override { _current = _target = minAlpha; }
    void OnFrame() override;

private:
    float _current = 0, _target = 0;
};

/// Lamps: its object is there only in places that are dark, those that light what moves by itself.
class OnlyInTheDark : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;
};

/// A beam that ends at the first wall.
class Headlight : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<LineRenderer> _beam;
    Vec3 _end;
    float _width = 0; // there
};

/// The camera's picture as goggles show it at night.
class NightVisionImageEffect : public Component {
public:
    PictureEffect effectMaterial{.tone = {0.45f, 1, 0.4f, 1}, .gain = 1.6f, .grain = 0.12f, .radius = 0.62f};
    FIELDS_OF(Component, camera, effectMaterial)

protected:
    void OnEnabled() override { camera->effect = effectMaterial; }
    void OnDisabled() override;

private:
    Ref<Camera> camera;
};

/// Keeps the view of such a picture on its object.
class lumar_getScreenPose : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;
};

/// A belt that runs on: it moves until each link is where the next one was, and begins again.
class OffsetTexture : public Component {
public:
    void IsActive(bool active) { _isActive = active; }
    /// Share of its full speed, backwards below 0.
    void SetPercent(float percent) { _percent = percent; }

    float speed = 0.3f; ///< links a frame; half a link or more would look as if it ran back
    float link = 0.24f; ///< units from one to the next
    FIELDS_OF(Component, speed, link)

protected:
    void OnCreated() override { _start = GetTransform().LocalPosition(); }
    void OnEnabled() override { _isActive = true; }
    void OnFrame() override;

private:
    Vec3 _start;
    float _offsetX = 0, _percent = 1;
    bool _isActive = false;
};

/// Draws the line around the models below in the colour of a tier, and lets them stand in its glow.
class MeshsesTierOutliner : public Component {
public:
    void Do(int tier);
    FIELDS_OF(Component)
};

/// The scene's sun: throws shadows if the player wants them.
class DirectionLightController : public AbstractSetting {
public:
    void EnableShadow();
    void DisableShadow();
    void ReInit() override;
    FIELDS_OF(AbstractSetting)
};
