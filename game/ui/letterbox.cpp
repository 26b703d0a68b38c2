#include "game/ui/letterbox.h"

#include "game/ui/panel.h"

COMPONENT(Letterbox)

void Letterbox::Show(std::function<void()> onSkip) {
    _switchOffRoutine.Stop(); // otherwise, the end of the previous cut scene would hide the letterbox
    Object().SetActive(true);
    _skipButton->SetActive(bool(onSkip));
    _animator->SetBool(AnimatorParams::IsOn, true);
    _onSkip = std::move(onSkip);
}

void Letterbox::Hide() {
    _onSkip = {};
    if (!Object().IsActive()) return Object().SetActive(false);
    _animator->SetBool(AnimatorParams::IsOn, false);
    _switchOffRoutine.Stop();
    _switchOffRoutine = Start(SwitchOffLater());
}

Routine Letterbox::SwitchOffLater() {
    co_await Seconds(0.25f);
    Object().SetActive(false);
}

void Letterbox::Skip() {
    if (const auto onSkip = std::exchange(_onSkip, {})) onSkip();
}
