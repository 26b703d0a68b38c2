#include "game/map/weekly_and_daily_bonus_panel_handler.h"

#include "game/data/progress/reconcile.h"
#include "game/shell/game.h"

using State = Game::GameState;

WeeklyAndDailyBonusPanelHandler::WeeklyAndDailyBonusPanelHandler(IPanel* panel) : _panel(panel) {
    Check(Game::CurrentState());
    Game::onChangedState().Add(*this, &WeeklyAndDailyBonusPanelHandler::Check);
}

void WeeklyAndDailyBonusPanelHandler::Check(State gameState) {
    if (!_panel) return;
    switch (gameState) {
    case State::Credits:
    case State::Settings:
    case State::DailyBonus:
    case State::WeeklyMissions:
    case State::Cinema:
    case State::PremiumShop:
    case State::Unboxing:
    case State::UpgradeCarModal:
    case State::PickingBoxModal:
    case State::UnlockingBoxModal: _panel->Hide(); break;
    case State::Garage:
    case State::Map:
    case State::Cars:
    case State::SlotsBoxUnlocking:
    case State::CarsSlots: _panel->SwitchTo(IsCanShow()); break;
    default: break;
    }
}

bool WeeklyAndDailyBonusPanelHandler::IsCanShow() {
    using Pattern = TutorialConfig::Pattern::Type;
    for (const Pattern pattern : {Pattern::Map_StartLevel_A1, Pattern::Garage_Boxes, Pattern::Garage_UpgradeCar})
        if (!ModifierProgressForTutorial::IsCompleted(pattern)) return false;
    return true;
}
