#include "game/garage/library/library_controller.h"

#include "game/contracts/rewards.h"
#include "game/shell/game.h"

COMPONENT(UI_Library_Cotroller)

void UI_Library_Cotroller::OnCreated() {
    LoadScenesLogger::Log(Game::Scenes::Library);
    Game::currentGameScene = Game::Scenes::Library;
    _library->onShowEntry.Add(*this, [this](LibraryEntry entry) { _showroom->Show(entry); });
}

void UI_Library_Cotroller::OnFirstFrame() {
    _library->Show();
    RewardUnboxing()->OnShowUnboxing().Add(*this, [this] { _library->Hide(); });
    RewardUnboxing()->onHideUnboxing().Add(*this, [this] { _library->Show(); });
}
