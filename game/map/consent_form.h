#pragma once

#include "game/shell/splash.h"
#include "game/ui/panel.h"

/// Asks for consent to personalized ads. Appears at start-up until the player has answered, and can be opened from the settings at any
/// time.
class Map_UI_ConcentForm : public ScreenPanel, public IConcentForm {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::ConcentForm; }
    /// `onPress` is called when the form closes. Does nothing if the form is already open.
    void Show(std::function<void()> onPress) override;
    void Hide() override;
    void Back() override; ///< only works in the settings: at start-up, the player has to answer

    FIELDS_OF(ScreenPanel, Yes_But, No_But)

protected:
    void OnCreated() override;

private:
    void Answer(bool yes);

    Ref<Button> Yes_But, No_But;
    std::function<void()> _onPress;
};
