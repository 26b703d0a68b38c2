#include "game/ui/panel.h"

#include "engine/sound/sound.h"
#include "game/shell/screens.h"

INTERFACE(AbstractPanel)
COMPONENT(AnimPanel)
COMPONENT(Panel)
INTERFACE(ScreenPanel)
INTERFACE(AbstractModal)

// Listeners are called before the state changes.
void AbstractPanel::Show() {
    _onShow();
    _isShowed = true;
}

void AbstractPanel::Hide() {
    _onHide();
    _isShowed = false;
}

void AnimPanel::Switch(bool shown) {
    Animator* animator = _animator ? _animator.Get() : Get<Animator>();
    if (!animator) return;
    const bool value = shown == ANIM_PARAM_VALUE_TO_SHOW(), isWindow = animator->Look().ends_with("window") || animator->Look().ends_with("question");
    if (isWindow && animator->GetBool(ANIM_HASH_SHOW()) != value) Sound::PlayOnce(shown ? "event:/UI/ui_open" : "event:/UI/ui_bite");
    animator->SetBool(ANIM_HASH_SHOW(), value);
}

void AnimPanel::Show() {
    AbstractPanel::Show();
    Switch(true);
}

void AnimPanel::Hide() {
    AbstractPanel::Hide();
    Switch(false);
}

void Panel::Show() {
    AbstractPanel::Show();
    PanelObject().SetActive(true);
}

void Panel::Hide() {
    AbstractPanel::Hide();
    PanelObject().SetActive(false);
}

void ScreenPanel::Show() {
    if (IsShowed()) return;
    Screens::Open(*this); // first, so that this screen is already on top when `Show` closes others
    AnimPanel::Show();
}

void ScreenPanel::Hide() {
    if (!IsShowed()) return;
    AnimPanel::Hide();
    Screens::Close(*this); // last, since the screen below then comes to the top and may hide open panels
}

void ScreenPanel::OnCovered(Cover cover) {
    if (cover == Cover::Scene || Covers() == Cover::Panels) Hide();
}

void AbstractModal::OnEnabled() {
    if (_btnClose) _close = _btnClose->onClick.Add(*this, [this] { Hide(); });
}

void AbstractModal::OnCovered(Cover cover) {
    if (cover == Cover::Scene) Hide();
}

void AbstractModal::Show() {
    if (_panel->IsShowed()) return;
    Screens::Open(*this);
    _panel->Show();
}

void AbstractModal::Hide() {
    if (!_panel->IsShowed()) return;
    Screens::Close(*this);
    // A listener may have hidden the panel already.
    if (_panel && _panel->IsShowed()) _panel->Hide();
}
