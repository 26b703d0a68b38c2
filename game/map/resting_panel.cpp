#include "game/map/resting_panel.h"

void RestingPanel::Show() {
    _rest.Stop();
    _restingPart->SetActive(true);
    AnimPanel::Show();
}

void RestingPanel::Hide() {
    AnimPanel::Hide();
    _rest.Stop();
    if (IsRunning()) _rest = Start(Rest());
}

Routine RestingPanel::Rest() {
    co_await RealSeconds(0.4f); // until it has faded
    _restingPart->SetActive(false);
}
