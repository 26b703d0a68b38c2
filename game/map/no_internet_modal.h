#pragma once

#include "game/contracts/game_states.h"
#include "game/ui/custom_button.h"

/// Says that something needs a connection.
class NoInternetModal : public AbstractModal {
public:
    Event<> onClickLeave;
    Event<> onShowing; ///< raised by every `Show`, even if already open

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::NoInternet; }
    void Show() override;
    void Back() override {} ///< ignores Escape, which may still be held from before the dialog opened
    /// `needAutoHide`: closes by itself once the device is online.
    void Init(bool needAutoHide);

    FIELDS_OF(AbstractModal, _btnLeave)

protected:
    void OnCreated() override;

private:
    Routine WaitForInternet();

    Ref<CustomButton> _btnLeave;
};
