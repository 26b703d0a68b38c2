#include "game/hud/hud_key_cap.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/actors/car_player.h"
#include "game/foundation/localization.h"

COMPONENT(HUD_KeyCap)
COMPONENT(HUD_Keys)

namespace {
std::string Caption(const std::string& key) {
    if (key == "Left") return "<icon=arrow-left>";
    if (key == "Right") return "<icon=arrow-right>";
    if (key == "Down") return "<icon=arrow-down>";
    if (key == "Space") return Localizator::ByKey("KEY_SPACE");
    return Input::Label(key);
}
}

void HUD_KeyCap::OnEnabled() {
    const SceneObject* pad = Object().Parent();
    const auto* button = pad ? pad->Get<Button>() : nullptr;
    if (_key.empty() && button && !button->Keys().empty()) _key = button->Keys().front();
    if (!_key.empty()) _label->SetText(Caption(_key));
    OnFrame(); // so that the key is hidden from the first frame if the player uses touch
}
void HUD_KeyCap::OnFrame() { Get<Widget>()->opacity = Input::HasFingers() ? 0 : 1; }

void HUD_Keys::Init(HUD_Controlls& touchButtons, const Car_Player& car) {
    _touchButtons = &touchButtons;
    _car = &car;
    _bombPicture->SetPicture(touchButtons.BombPicture());
}
void HUD_Keys::OnFrame() {
    const bool hasTouchButtons = Input::HasFingers() || _keepsTouchButtons;
    _animator->SetBool("has_PADS", hasTouchButtons);
    _animator->SetBool("has_KEYS", !hasTouchButtons);
    if (!_car || !_touchButtons) return;
    _turbo->SetValue(_car->CurrentTurbo() / 100);
    _turbo->Object().SetActive(_touchButtons->TellsTurbo());
    _bomb->SetActive(_touchButtons->btnControlBomb->Object().IsActive());
    _bombPicture->SetFill(_touchButtons->BombFill());
    _bombCount->Object().SetActive(_touchButtons->TellsBombs());
    _bombCount->SetText(Format("×{}", _car->CurrentBombCount()));
}
