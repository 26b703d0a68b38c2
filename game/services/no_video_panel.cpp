#include "game/services/no_video_panel.h"

#include "engine/scene/scenes.h"
#include "engine/sound/sound.h"
#include "game/ui/panel.h"

COMPONENT(NoVideoPanel)

void NoVideoPanel::LoadPane() { Templates::Make("Panels/UI_noVideo"); }

Routine NoVideoPanel::Appear() {
    co_await RealSeconds(0.1f);
    anim->SetBool(AnimatorParams::IsOn, true);
    Sound::PlayOnce("event:/UI/ui_open");
}

void NoVideoPanel::Close() {
    Sound::PlayOnce("event:/UI/ui_bite");
    Object().Destroy();
}
