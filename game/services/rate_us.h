#pragma once

#include "game/ui/panel.h"

/// Asks the player to rate the game in the store.
class RateUsPanel : public AnimPanel {
public:
    void OnClickRateUs();
    void OnClickLater() { Hide(); }

    FIELDS_OF(AnimPanel)
    METHODS_OF(AnimPanel, OnClickRateUs, OnClickLater)
};

/// The platform's own rating dialog, which the player answers without leaving the game.
class WrapperForNewAndroidRateUs {
public:
    static WrapperForNewAndroidRateUs& instance();
    void Show();
};
