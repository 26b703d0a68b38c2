#include "game/places/night_vision.h"

#include "engine/render/renderer.h"

COMPONENT(NightVisionImageEffect)
COMPONENT(lumar_getScreenPose)

void NightVisionImageEffect::OnDisabled() {
    if (camera) camera->effect.reset();
}
void lumar_getScreenPose::OnLateFrame() {
    Camera* shown = Camera::Main();
    if (!shown || !shown->effect) return;
    const Vec3 onScreen = shown->WorldToScreen(GetTransform().Position());
    shown->effect->center = {onScreen.x / float(Renderer::Width()), onScreen.y / float(Renderer::Height())};
}
