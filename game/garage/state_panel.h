#pragma once

#include "game/shell/game.h"
#include "game/ui/panel.h"

/// A panel that is a state of its own while it is shown.
class StatePanel : public AnimPanel {
public:
    virtual Game::GameState GameState() const = 0;
    void Show() override {
        if (IsShowed()) return;
        Game::AddNextState(GameState());
        AnimPanel::Show();
    }
    void Hide() override {
        if (!IsShowed()) return;
        AnimPanel::Hide();
        Game::RemoveState(GameState()); // the garage may show itself again, and hides what is open
    }

    FIELDS_OF(AnimPanel)
};
