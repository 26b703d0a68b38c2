#include "game/map/settings.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/services/build_settings.h"
#include "game/services/cloud_save_manager.h"
#include "game/services/game_center.h"
#include "game/services/game_cloud_save_wrapper.h"
#include "game/services/notification_wrapper.h"
#include "game/services/tarvolo_server_panes.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"
#include "game/ui/localized_texts.h"

#include <algorithm>

COMPONENT(Map_UI_Settings_Language)
COMPONENT(Map_UI_Settings_ResetGame)
COMPONENT(Map_UI_Settings)
COMPONENT(Map_UI_Credits)

using State = Game::GameState;

void Map_UI_Settings_Language::Init() { Move(0); }
void Map_UI_Settings_Language::Move(int step) {
    const auto& languages = StringTable::Languages();
    const int count = int(languages.size()), at = int(std::ranges::find(languages, StringTable::Code(), &Language::code) - languages.begin());
    if (count == 0) return;
    const int next = (at + step + count) % count;
    if (step != 0) {
        LocalizationManager::instance().SaveNextAvailableLanguage(languages[size_t(next)].code);
        RefreshAllLabels();
        OnChangeLanguage();
    }
    Name->SetText(Localizator::ByKey("LANGUAGE_NAME"));
    ShowDots(*Dots, count, next);
}

void Map_UI_Settings_ResetGame::ShowConfirmation(bool isShown) {
    ResetBut_Container->SetActive(!isShown);
    Confirm_Window->SetActive(isShown);
}
void Map_UI_Settings_ResetGame::Yes_Press() {
    NotificationWrapper::ClearAll();
    const auto user = Progress::settings().idUser;
    Progress::ResetProgress();
    Progress::settings().idUser = user;
    CloudSaveManager::TryLoad(); // reads the latest cloud save, which the player may want to restore
    Scenes::Load("Splash");
}

void Map_UI_Settings::OnCreated() {
    Version_Text->SetText(Game::Version);
    ServicesConnect->onChanged.Add(*this, [this](bool on) {
        for (const auto& button : needServices) button->SetInteractable(on);
    });
    Languages->OnChangeLanguage.Add(*this, [this] { Controlls->Init(); });
}
void Map_UI_Settings::OnDisabled() { CloudSaveManager::UnConnect(); } // the manager outlives this scene

void Map_UI_Settings::Show() {
    if (IsShowed()) return;
    ScreenPanel::Show();
    _activeControlls = Progress::settings().TypeControll;
    ResetGame->SetResetState();
    Languages->Init();
    Quality->Init();
    SoundMusic->Init();
    Controlls->Init();
    ServicesConnect->SetOn(true);
}
void Map_UI_Settings::Hide() {
    if (!IsShowed()) return;
    ScreenPanel::Hide();
    ReportControls(_activeControlls);
}

void Map_UI_Settings::PrivacyPolicy_Press() { Device::OpenPage(BuildSettings::Get().site + "/privacy-policy"); }
void Map_UI_Settings::TermsOfUse_Press() { Device::OpenPage(BuildSettings::Get().site + "/terms-of-service"); }
void Map_UI_Settings::SaveInCloud_Press() { Start(SaveInCloud()); }
Routine Map_UI_Settings::SaveInCloud() {
    if (busy->ActiveSelf()) co_return;
    CloudSaveManager::TryInit();
    CloudSaveManager::ConnectTo(*GetTransform().Parent());
    auto& cloud = GameCloudSaveWrapper::Instance();
    const auto isCompared = std::make_shared<bool>(false);
    const auto compare = [self = Ref<Map_UI_Settings>(this), isCompared](const GameCloudSaveWrapper::CloudProgress&, DateTime) {
        if (!self) return;
        *isCompared = true;
        self->busy->SetActive(false);
        if (self->IsShowed()) CloudSaveManager::TryShowCloudSave(true);
    };
    if (cloud.TryLoadGameSaves(compare, busy.Get())) co_await Until([this] { return !busy->ActiveSelf(); });
    if (*isCompared) co_return;
    cloud.SaveGameSave(); // there is no cloud save yet, or it can't be read
    co_await Until([] { return !GameCloudSaveWrapper::Instance().IsSaving(); });
    Device::ShowMessage(Localizator::ByKey(cloud.IsSaved() ? "Save completed" : "SAVE FAILED"));
}
void Map_UI_Settings::LoadSave() {
    if (!_windowLoadSave) {
        auto* made = LoadSaveFromTarvoloServer::LoadPrefab();
        if (!made) return;
        made->GetTransform().SetParent(GetTransform().Parent(), false);
        _windowLoadSave = made;
    }
    _windowLoadSave->Show();
}
void Map_UI_Settings::Achievements_Press() { GameCenter::ShowAchievements(); }
void Map_UI_Settings::Leaderbords_Press() { GameCenter::ShowLeaderBoards(); }
void Map_UI_Settings::Credits_Press() {
    if (auto* credits = PanelOf(State::Credits)) credits->Show();
}
void Map_UI_Settings::ConcentForm_Press() { concentForm->Show({}); }

void Map_UI_Credits::Show() {
    if (IsShowed()) return;
    Screens::Open(*this);
    Panel::Show();
    _position = 1;
    _rest = 2;
}
void Map_UI_Credits::Hide() {
    if (!IsShowed()) return;
    Panel::Hide();
    Screens::Close(*this);
}
void Map_UI_Credits::Back() {
    Hide();
    if (auto* settings = PanelOf(State::Settings)) settings->Show();
}
void Map_UI_Credits::OnTop() {
    Object().SetActive(true);
    Input::SetMultiTouch(true); // several fingers open the developers' tools here
}
void Map_UI_Credits::OnCovered(Cover cover) {
    if (cover == Cover::Scene) Object().SetActive(false); // hidden until the player has seen their rewards
}
void Map_UI_Credits::OnDisabled() { Input::SetMultiTouch(false); }
void Map_UI_Credits::OnFrame() {
    constexpr float Below = 1.8f, Above = -0.8f;
    if ((_rest -= Time::RealDelta()) <= 0) _position -= Speed * Time::RealDelta();
    if (_position < Above) _position = Below;
    _list->GetTransform().SetLocalPosition({0, (1 - _position) * (_list->Height() - _view->Height()), 0});
}
