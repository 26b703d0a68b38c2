#pragma once

#include "game/contracts/game_states.h"
#include "game/ui/custom_button.h"

/// Says that something needs a connection.
class NoInternetModal : public AbstractModal {
public:
    Event<> onClickLeave;
    Event<> onShowing; ///< at every call, also while it is open

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::NoInternet; }
    void Show() override;
    void Back() override {} ///< its buttons have keys; one that was held before it came meant something else
    /// Closes by itself as soon as the device has a connection.
    void Init(bool needAutoHide);

    FIELDS_OF(AbstractModal, _btnLeave)

protected:
    void OnCreated() override;

private:
    Routine WaitForInternet();

    Ref<CustomButton> _btnLeave;
};
