#include "game/hud/hud_tutorial.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "game/data/progress/game_section.h"
#include "game/hud/hud_controlls.h"

COMPONENT(HUD_TutorialButtonsPulseAnims)
COMPONENT(Tutorial_StartLevel_HUD_Stage)
COMPONENT(HUD_SkipTutorialPanel)
COMPONENT(HUD_Tutorial)
COMPONENT(HUD_Tutorial_Controlls)

void HUD_TutorialButtonsPulseAnims::DisableAllButtonsAnims() {
    for (const auto& button : _buttonsPulseAnims) button._animator->SetBool(AnimatorParams::IsOn, false);
}
void HUD_TutorialButtonsPulseAnims::EnableButtonAnimByType(ButtonPulseAnim::Type type) {
    for (const auto& button : _buttonsPulseAnims)
        if (button.TypeBtn == type) button._animator->SetBool(AnimatorParams::IsOn, true);
}

// The dialogs of the tutorial level

void Tutorial_StartLevel_HUD_Stage::Init(std::function<void()> onClickRestart, std::function<void()> onClickNext) {
    _onClickRestart = std::move(onClickRestart);
    _onClickNext = std::move(onClickNext);
}
void Tutorial_StartLevel_HUD_Stage::OnCreated() {
    _btnRestart->onClick.Add(*this, [this] { Answer(_onClickRestart); });
    _btnNext->onClick.Add(*this, [this] { Answer(_onClickNext); });
}
void Tutorial_StartLevel_HUD_Stage::Show() {
    AnimPanel::Show();
    Sound::PlayOnce("event:/UI/win");
    Get<SoundEmitter>()->Play();
}
void Tutorial_StartLevel_HUD_Stage::Answer(const std::function<void()>& action) {
    if (!IsShowed()) return;
    Hide();
    Get<SoundEmitter>()->Stop();
    if (action) action();
}

void HUD_SkipTutorialPanel::Show() {
    ShowTime(timeToAutoSeleceChoice);
    AnimPanel::Show();
}
void HUD_SkipTutorialPanel::Hide() {
    _countDown.Stop();
    AnimPanel::Hide();
}
void HUD_SkipTutorialPanel::OnPressYes() {
    Progress::game().isSkippedTutorial = true;
    Hide();
    if (onPressYes) onPressYes();
}
void HUD_SkipTutorialPanel::OnPressNo() {
    Hide();
    if (onPressNo) onPressNo();
}
void HUD_SkipTutorialPanel::AnimEvent_OnShowPanelChoise() {
    _countDown.Stop();
    _countDown = Start(CountDown());
}
void HUD_SkipTutorialPanel::ShowTime(float seconds) { txtTimer->SetText(Format("({})", int(std::nearbyint(seconds)))); }
Routine HUD_SkipTutorialPanel::CountDown() {
    for (float left = timeToAutoSeleceChoice; left > 0; left -= Time::Delta()) {
        ShowTime(left);
        co_await NextFrame();
    }
    OnPressNo();
}

// Hints and steps

void HUD_Tutorial::ShowText(Texts text) {
    HideTexts();
    (text == Texts::BackUp ? _goBackUp : text == Texts::TapToUseBomb ? _goTapToUseBomb : _goTapToUseTurbo)->SetActive(true);
    Sound::PlayOnce("event:/UI/hint");
}
void HUD_Tutorial::HideTexts() {
    for (const auto& hint : {_goBackUp, _goTapToUseBomb, _goTapToUseTurbo}) hint->SetActive(false);
}

void HUD_Tutorial::OnFrame() {
    ControllsButs_Animator->SetBool("has_FINGERS", Input::HasFingers());
    if (_step == TypeAnim::Controlls && HUD_Pointing::Aim(0)) PressPad(true);
    constexpr float Enough = 1.5f; // seconds after which holding a button completes the step: some players would never release it
    _held = _isPadPressed ? _held + Time::Delta() : 0;
    if (_held > Enough) PressPad(false);
}
void HUD_Tutorial::Controlls_State(TypeAnim type, std::function<void()> onEnd) {
    _step = type;
    OnEnd = std::move(onEnd);
    _isPadPressed = false;
    const bool isShown = type != TypeAnim::Disabled;
    ControllsButs_Animator->Object().Parent()->SetActive(isShown);
    static constexpr const char* Steps[] = {"is_STEP1", "is_STEP2", "is_STEP3"};
    for (int step = 0; step < int(std::size(Steps)); ++step) ControllsButs_Animator->SetBool(Steps[step], isShown && step <= int(type));
    buttonsPulseAnims->DisableAllButtonsAnims();
    if (isShown) Sound::PlayOnce("event:/UI/hint");
    if (type == TypeAnim::Controlls) ShowWayToSteer(false);
    else if (isShown) buttonsPulseAnims->EnableButtonAnimByType(type == TypeAnim::Bomb ? Pad::Bomb : Pad::Turbo);
}
void HUD_Tutorial::ShowWayToSteer(bool isBack) {
    buttonsPulseAnims->DisableAllButtonsAnims();
    if (!Input::HasFingers()) return; // players who don't use touch see keys and a mouse instead
    if (isBack) return buttonsPulseAnims->EnableButtonAnimByType(Pad::Back);
    buttonsPulseAnims->EnableButtonAnimByType(Pad::Left);
    buttonsPulseAnims->EnableButtonAnimByType(Pad::Right);
}
void HUD_Tutorial::LeftButton(bool press) {
    _holdsLeft = press;
    Steer(press);
}
void HUD_Tutorial::RightButton(bool press) {
    _holdsRight = press;
    Steer(press);
}
void HUD_Tutorial::BackButton(bool press) {
    LeftButton(press);
    RightButton(press);
}
void HUD_Tutorial::Steer(bool press) {
    if (_step == TypeAnim::Controlls) PressPad(press); // many players are still steering when the next step begins
}
void HUD_Tutorial::PressPad(bool press) {
    if (press) ControllsButs_Animator->SetBool("is_TRYING", true);
    if (std::exchange(_isPadPressed, press) && !press) Controlls_State_Skip();
}
void HUD_Tutorial::Controlls_State_Skip() {
    if (const auto onEnd = std::exchange(OnEnd, nullptr)) onEnd();
}

// The choice of controls

void HUD_Tutorial_Controlls::ChengControlls(std::function<void(int)> onNewControlls) {
    OnNewControlls = std::move(onNewControlls);
    ChengControlls_Animator->Object().Parent()->SetActive(true);
    ChengControlls_Animator->SetBool(AnimatorParams::IsOn, true);
    ChengControll_ID(_defaultControllsID);
}
void HUD_Tutorial_Controlls::ChengControll_ID(int id) {
    _newControllsID = id;
    for (int i = 0; i < int(ChengControlls_Panels.size()); ++i) ChengControlls_Panels[size_t(i)]->SetBool(AnimatorParams::IsOn, i == id);
}
Routine HUD_Tutorial_Controlls::Hide(int id) {
    ChengControlls_Animator->SetBool(AnimatorParams::IsOn, false);
    co_await Seconds(0.5f);
    ChengControlls_Animator->Object().Parent()->SetActive(false);
    if (const auto onChosen = std::exchange(OnNewControlls, nullptr)) onChosen(id);
}
