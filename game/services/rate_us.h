#pragma once

#include "game/ui/custom_button.h"

/// Asks the player to rate the game in the store.
class RateUsPanel : public AnimPanel {
public:
    void OnClickRateUs();
    void OnClickLater() { Hide(); }

    FIELDS_OF(AnimPanel, _btnRateUs, _btnLater, _btnShade)

protected:
    void OnCreated() override;

private:
    Ref<ButtonWithAction> _btnRateUs, _btnLater, _btnShade;
};

/// The platform's own question, which the player answers without leaving the game.
class WrapperForNewAndroidRateUs {
public:
    static WrapperForNewAndroidRateUs& instance();
    void Show();
};
