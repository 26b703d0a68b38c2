#pragma once

#include "game/shell/splash.h"
#include "game/ui/panel.h"

/// Asks whether adverts may follow the player. Start-up shows it until it was answered, the settings whenever they like.
class Map_UI_ConcentForm : public ScreenPanel, public IConcentForm {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::ConcentForm; }
    /// The callback runs when the form hides. Dropped when the form is open already.
    void Show(std::function<void()> onPress) override;
    void Hide() override;
    void Back() override; ///< start-up wants an answer

    FIELDS_OF(ScreenPanel, Yes_But, No_But)

protected:
    void OnCreated() override;

private:
    void Answer(bool yes);

    Ref<Button> Yes_But, No_But;
    std::function<void()> _onPress;
};
