#include "game/hud/hud_key_cap.h"

#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "game/foundation/localization.h"

COMPONENT(HUD_KeyCap)

namespace {
std::string Caption(const std::string& key) {
    if (key == "Left") return "<icon=arrow-left>";
    if (key == "Right") return "<icon=arrow-right>";
    if (key == "Space") return Localizator::ByKey("KEY_SPACE");
    return Input::Label(key);
}
}

void HUD_KeyCap::OnEnabled() {
    const SceneObject* pad = Object().Parent();
    const auto* button = pad ? pad->Get<Button>() : nullptr;
    if (!button || button->Keys().empty()) return;
    _label->SetText(Caption(button->Keys().front()));
}
void HUD_KeyCap::OnFrame() { Get<Widget>()->opacity = Input::HasFingers() ? 0 : 1; }
