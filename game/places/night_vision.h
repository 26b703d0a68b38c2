#pragma once

#include "engine/render/camera.h"

/// Makes a camera's image look like that of night-vision goggles.
class NightVisionImageEffect : public Component {
public:
    PostProcessing effectMaterial{.tone = {0.45f, 1, 0.4f, 1}, .gain = 1.6f, .grain = 0.12f, .radius = 0.62f};
    FIELDS_OF(Component, camera, effectMaterial)

protected:
    void OnEnabled() override { camera->effect = effectMaterial; }
    void OnDisabled() override;

private:
    Ref<Camera> camera;
};

/// Centers the camera's image effect on its object.
class lumar_getScreenPose : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;
};
