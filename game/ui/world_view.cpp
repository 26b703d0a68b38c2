#include "game/ui/world_view.h"

#include "engine/render/camera.h"
#include "engine/scene/scenes.h"

COMPONENT(WorldView)

void WorldView::OnEnabled() {
    if (_made) return ModelView::OnEnabled();
    _made = Templates::Make(world);
    if (_made) SetCamera(_made->GetInChildren<Camera>()); // this calls `OnEnabled` again
}

void WorldView::OnDisabled() {
    if (_made) _made->Destroy();
}
