#pragma once

#include "game/contracts/owners.h"

/// Shows the buttons of the daily bonus and the weekly missions where they have room, once the first lessons are over.
class WeeklyAndDailyBonusPanelHandler : public Tracked {
public:
    explicit WeeklyAndDailyBonusPanelHandler(IPanel* panel);
    void Check(Contracts::Game::GameState gameState);

private:
    static bool IsCanShow();
    Ref<IPanel> _panel;
};
