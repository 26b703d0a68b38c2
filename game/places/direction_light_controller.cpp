#include "game/places/direction_light_controller.h"

#include "engine/render/renderer.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/progress.h"

COMPONENT(DirectionLightController)

void DirectionLightController::EnableShadow() { Renderer::SetShadows(true); }
void DirectionLightController::DisableShadow() { Renderer::SetShadows(false); }
void DirectionLightController::ReInit() { Progress::settings().ShadowOn ? EnableShadow() : DisableShadow(); }
