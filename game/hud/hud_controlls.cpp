#include "game/hud/hud_controlls.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/ui/pictures.h"

COMPONENT(HUD_Controlls)
COMPONENT(HUD_Joistick)

void HUD_Controlls::OnControll(bool isOn) {
    for (const auto& half : {containerLeft, containerRight})
        if (half) half->SetActive(isOn);
}
void HUD_Controlls::SetShown(const Ref<Bar>& bar, bool shown) {
    if (bar) bar->Object().SetActive(shown);
}

void HUD_Controlls::Init(Car_Player& controller) {
    ChengBomb(controller.CurrentBombCount());
    const auto car = Progress::cars().GetCurrentCar();
    const AbstractEquipment* bomb = nullptr;
    if (car && !car->bombsSlots.empty() && car->bombsSlots.front()->IsBusy())
        if (const auto item = Progress::equipments().GetElemBy(car->bombsSlots.front()->progressElemID)) bomb = item->Config();
    if (btnBomb) btnBomb->SetActive(bomb != nullptr);
    if (bomb && BombIco) Pictures::Show(*BombIco, bomb->Ico);
    ChengTurbo(controller.CurrentTurbo());
    if (FillProgressBomb) FillProgressBomb->SetValue(1);
}

void HUD_Controlls::ChengTurbo(float current) {
    if (TurboBut_Current) TurboBut_Current->SetText(Format("{}<size=28>/100</size>", std::max(0, int(current))));
    if (FillIco) FillIco->SetFill(current / 100);
    if (FillProgress) FillProgress->SetValue(current / 100);
}
void HUD_Controlls::ChengBomb(int count) {
    if (BombBut_Counter) BombBut_Counter->SetText(Format("×{}", count));
    SetShown(FillProgressBomb, !disabledFill && count > 0);
}
void HUD_Controlls::ChangeBombsFill(float time) {
    _refill.Stop();
    _refill = Start(Refill(time));
}
Routine HUD_Controlls::Refill(float time) {
    for (float t = 0; t < time; t += Time::Delta()) {
        if (FillProgressBomb) FillProgressBomb->SetValue(t / time);
        co_await NextFrame();
    }
    if (FillProgressBomb) FillProgressBomb->SetValue(1);
}
void HUD_Controlls::DisableFillTurbo() {
    disabledFill = true;
    SetShown(FillProgress, false);
    SetShown(FillProgressBomb, false);
    if (TurboBut_Current) TurboBut_Current->Object().Parent()->SetActive(false);
}
void HUD_Controlls::DisableTextCountBomb() {
    if (BombBut_Counter) BombBut_Counter->Object().Parent()->SetActive(false);
}
void HUD_Controlls::SetInteractable(bool interactable) {
    for (Button* pad : Object().GetAllInChildren<Button>()) pad->SetInteractable(interactable);
}

void HUD_Joistick::Init(HUD_Controlls& controlls, Car_Player& carPlayer) {
    _controlls = &controlls;
    _player = &carPlayer;
    controlls.LeftButton(false);
    controlls.RightButton(false);
    _timeLerp = carPlayer.Turn_Speed * 0.045f / 3;
}
void HUD_Joistick::OnStep() {
    if (!_player || !_controlls || !_stick) return;
    const float turn = Turn();
    const bool goesBack = _back->IsPressed();
    _controlls->LeftButton(turn < 0 || goesBack || Input::KeyHeld("Left") || Input::KeyHeld("A"));
    _controlls->RightButton(turn > 0 || goesBack || Input::KeyHeld("Right") || Input::KeyHeld("D"));
}
float HUD_Joistick::Turn() const {
    const Vec2 stick = _stick->Value();
    const float degrees = std::atan2(stick.x, stick.y) * RadToDeg;
    const Camera* camera = Camera::Main();
    if (degrees == 0 || !camera) return 0;
    const auto within = [](float angle) { return angle - std::floor((angle + 180) / 360) * 360; }; // -180 to 180
    const float yaw = _player->GetTransform().EulerAngles().y;
    const float turn = within(degrees + camera->GetTransform().EulerAngles().y - yaw) * Clamp01(_timeLerp);
    return std::abs(turn) > _amplitude ? turn : 0;
}
