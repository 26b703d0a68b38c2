#include "game/garage/library/library_controller.h"

#include "game/contracts/owners.h"
#include "game/shell/game.h"

COMPONENT(UI_Library_Cotroller)

void UI_Library_Cotroller::OnCreated() {
    LoadScenesLogger::Log(Game::Scenes::Library);
    Game::currentGameScene = Game::Scenes::Library;
    Game::AddNextState(Game::GameState::Library);
    _library->onShowEntry.Add(*this, [this](LibraryEntry entry) { _showroom->Show(entry); });
}

void UI_Library_Cotroller::OnFirstFrame() {
    _library->Show();
    if (TopBar()) {
        TopBar()->Show(false);
        TopBar()->panelBoxesReminders().Hide();
    }
    if (!RewardUnboxing()) return;
    RewardUnboxing()->OnShowUnboxing().Add(*this, [this] { OnShowUnboxing(); });
    RewardUnboxing()->onHideUnboxing().Add(*this, [this] { OnHideUnboxing(); });
}

void UI_Library_Cotroller::OnShowUnboxing() {
    _library->Hide();
    if (TopBar()) TopBar()->Hide();
    if (Shop()) Shop()->Hide();
}
void UI_Library_Cotroller::OnHideUnboxing() {
    _library->Show();
    if (TopBar()) TopBar()->Show(false);
}
