#include "game/services/tarvolo_server_panes.h"

#include "engine/core/text.h"
#include "engine/device/device.h"
#include "engine/scene/scenes.h"
#include "engine/store/preferences.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_states.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/services/servers_configs.h"
#include "game/services/tarvolo_cloud_save_wrapper.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"

namespace {
using MiniPanel = DefaultPaneTarvoloServer::MiniPanel;
}
COMPONENT(MiniPanel)
COMPONENT(DefaultPaneTarvoloServer)
COMPONENT(SaveCloudFromTarvoloServer)
COMPONENT(LoadSaveFromTarvoloServer)

void DefaultPaneTarvoloServer::OnCreated() {
    for (const auto& result : {objPaneResultsSuccess, objPaneResultsFailed, objPaneResultsConnectionLost})
        result->Close().onClick().Add(*this, [this] { CloseMiniPane(); });
}

void DefaultPaneTarvoloServer::Show() {
    panelLoading->Hide();
    panelResults->Hide();
    ScreenPanel::Show();
}

void DefaultPaneTarvoloServer::ShowPanelLoading() {
    panelLoading->Object().SetActive(true);
    panelLoading->Show();
}

void DefaultPaneTarvoloServer::ShowPanelResults(ResultSave resultSave) {
    panelLoading->Hide();
    objPaneResultsSuccess->Object().SetActive(resultSave == ResultSave::Complete);
    objPaneResultsFailed->Object().SetActive(resultSave == ResultSave::Failed);
    objPaneResultsConnectionLost->Object().SetActive(resultSave == ResultSave::LostConnection);
    if (resultSave == ResultSave::Complete) GameFuncs::ShowMessage(Localizator::ByKey("Save completed"));
    panelResults->Object().SetActive(true);
    panelResults->Show();
}

bool DefaultPaneTarvoloServer::CheckConnection() {
    if (Device::GetReachability() != Reachability::None) return true;
    ShowPanelResults(ResultSave::LostConnection);
    return false;
}

SaveCloudFromTarvoloServer* SaveCloudFromTarvoloServer::LoadPrefab(Transform* parent) {
    return Templates::Make("paneModal_saveProgress", parent)->Get<SaveCloudFromTarvoloServer>();
}

void SaveCloudFromTarvoloServer::Show() {
    if (!Game::Instance().configFromMoveProgressLoaded) LoadConfigMoveProgresToNewGame::Load(); // the server didn't answer at start-up
    ShowStep();
    DefaultPaneTarvoloServer::Show();
}

void SaveCloudFromTarvoloServer::ShowStep() {
    const std::string id = Progress::settings().idUser.value_or("");
    txtId->SetText(id);
    objStep1->SetActive(id.empty());
    objStep2->SetActive(!id.empty());
}

void SaveCloudFromTarvoloServer::OnFrame() { btnDownload->SetActive(!Game::Instance().LinkToNewGame.empty()); }

void SaveCloudFromTarvoloServer::ClickSaveButton() {
    auto& server = TarvoloCloudSaveWrapper::Instance();
    server.Init();
    ShowPanelLoading();
    if (!CheckConnection()) return;
    const auto failed = ShowLater(ResultSave::Failed), lost = ShowLater(ResultSave::LostConnection);
    const auto complete = Later([this] {
        ShowPanelResults(ResultSave::Complete);
        ShowStep();
    });
    const auto send = [complete, failed, lost](bool maySave) {
        if (!maySave) return failed(); // the game has moved to another device
        auto& later = TarvoloCloudSaveWrapper::Instance();
        later.Init(); // another id may have been selected in the meantime
        later.SendCloudSave(complete, failed, lost);
    };
    // Only checks whether the game has moved: the server's copy is older and must not replace the player's.
    server.GetCloudSave(send, failed, lost, [] { return false; });
}

void SaveCloudFromTarvoloServer::ClickCopiIdButton() {
    Device::SetClipboard(txtId->GetText());
    GameFuncs::ShowMessage(Localizator::ByKey("Copied to clipboard"));
}

void SaveCloudFromTarvoloServer::ClickDownloadButton() { Device::OpenPage(Game::Instance().LinkToNewGame); }

LoadSaveFromTarvoloServer* LoadSaveFromTarvoloServer::LoadPrefab() {
    return Templates::Make("paneModal_LoadProgress")->Get<LoadSaveFromTarvoloServer>();
}

void LoadSaveFromTarvoloServer::Hide() {
    ++_attempt;
    DefaultPaneTarvoloServer::Hide();
    if (_isReplaced) LoadSplash();
}

void LoadSaveFromTarvoloServer::CloseMiniPane() {
    DefaultPaneTarvoloServer::CloseMiniPane();
    if (_isReplaced) LoadSplash();
}

void LoadSaveFromTarvoloServer::Paste() { inputField->SetValue(Device::Clipboard()); }

void LoadSaveFromTarvoloServer::Load() {
    const std::string id(Trim(inputField->Value())); // pasted text may have spaces and newlines around it
    if (id.empty()) {
        ShowPanelResults(ResultSave::Failed);
        return;
    }
    auto& server = TarvoloCloudSaveWrapper::Instance();
    server.InitFromUserId(id);
    ShowPanelLoading();
    if (!CheckConnection()) return;
    const auto complete = ShowLater(ResultSave::Complete), failed = ShowLater(ResultSave::Failed), lost = ShowLater(ResultSave::LostConnection);
    // If the player has left the window, their game isn't replaced, and the downloaded one stays on the server.
    const auto isWanted = [pane = Ref<LoadSaveFromTarvoloServer>(this), attempt = ++_attempt] { return pane && pane->_attempt == attempt; };
    const auto clear = [this, id, isWanted, complete, failed, lost](bool hasText) {
        if (!isWanted()) return;
        auto& later = TarvoloCloudSaveWrapper::Instance();
        _isReplaced = hasText && !later.UserNotCloudSave();
        if (!_isReplaced) return failed();
        Progress::settings().idUser.reset(); // the downloaded game contains the id it was stored under, which can't be used again
        Progress::Save();
        if (!Preferences::Flush()) return failed(); // saving failed, so the server must keep its copy
        later.InitFromUserId(id);
        later.SendCloudSaveDataNull(complete, failed, lost);
    };
    server.GetCloudSave(clear, failed, lost, isWanted);
}

void LoadSaveFromTarvoloServer::LoadSplash() { Game::LoadSceneAtOnce(Game::Scenes::Splash); }
