#include "game/map/map_ui.h"

#include "game/map/map_buildings.h"
#include "game/shell/game.h"

COMPONENT(MapBottomFunctionalUI)
COMPONENT(PanelNoBombsEquiped)
COMPONENT(Map_UI_PanelExit)
COMPONENT(Map_UI)

using State = Game::GameState;

// The bottom row

void MapBottomFunctionalUI::ShowOpenPlaces() {
    using Place = Map_PlaceMarker::Place;
    const auto exists = [](Game::Scenes scene) { return Scenes::Exists(Game::GetSceneName(scene)); };
    const auto* screens = GetInParents<Map_UI>();
    _btnGarage->Object().SetActive(exists(Game::Scenes::Garage));
    _btnCinema->Object().SetActive(Map_PlaceMarker::IsOpen(Place::Cinema) && screens && screens->Cinema);
    _btnLaunchPad->Object().SetActive(Map_PlaceMarker::IsOpen(Place::Rocket) && exists(Game::Scenes::LaunchPad));
    _btnLibrary->Object().SetActive(Map_PlaceMarker::IsOpen(Place::Library) && exists(Game::Scenes::Library));
    _btnArena->Object().SetActive(Map_PlaceMarker::IsOpen(Place::Arena) && exists(Game::Scenes::ArenaLobby));
}

// No bomb

PanelNoBombsEquiped* PanelNoBombsEquiped::Spawn(Transform* parent) {
    SceneObject* made = Templates::Make("pane_noBombs", parent);
    return made ? made->Get<PanelNoBombsEquiped>() : nullptr;
}

void PanelNoBombsEquiped::OnEnabled() {
    _btnEquipBomb->onClick.Add(*this, [] {
        Game::Instance().selectFilerAfterLoadSceneGarage = Contracts::UIEquipmentsInventoryFilters::FilterType::Bombs;
        Game::OpenGarage(Game::OpenAfterLoadGarage::Equipments);
    });
    _btnProceed->onClick.Add(*this, [this] {
        Hide();
        if (_onPressProceed) _onPressProceed();
    });
}
void PanelNoBombsEquiped::OnDisabled() {
    if (_btnEquipBomb) _btnEquipBomb->onClick.Remove(*this);
    if (_btnProceed) _btnProceed->onClick.Remove(*this);
}

void PanelNoBombsEquiped::Show() {
    if (IsShowed()) return;
    PanelOf(State::NoBombsEquiped) = this;
    AnimPanel::Show();
    Game::AddNextState(State::NoBombsEquiped);
}
void PanelNoBombsEquiped::Hide() {
    if (!IsShowed()) return;
    AnimPanel::Hide();
    Game::RemoveState(State::NoBombsEquiped); // another screen may have come on top meanwhile
}

// Leaving the game

void Map_UI_PanelExit::OnEnabled() {
    ExitYes_But->onClick.Add(*this, [this] { ExitYes_Press(); });
    ExitNo_But->onClick.Add(*this, [this] { Hide(); });
    Hide();
}
void Map_UI_PanelExit::OnDisabled() {
    if (ExitYes_But) ExitYes_But->RemoveAllListeners();
    if (ExitNo_But) ExitNo_But->RemoveAllListeners();
}
void Map_UI_PanelExit::ExitYes_Press() { Scenes::Load("ExitScene"); }
void Map_UI_PanelExit::GoToMap() {
    Hide();
    Game::LoadMapOrCutScene();
}

void Map_UI_PanelExit::Show() {
    if (IsShowed()) return;
    Game::AddNextState(State::Exit);
    AnimPanel::Show();
}
void Map_UI_PanelExit::Hide() {
    if (!IsShowed()) return;
    Game::RemoveState(State::Exit);
    AnimPanel::Hide();
}

// The root

void Map_UI::OnCreated() {
    BaseUI() = this;
    PanelOf(State::Exit) = PanelExit.Get();
}

void Map_UI::Init(std::function<void()> onPressProceed) {
    const auto activate = [](IPanel* panel) {
        if (auto* component = dynamic_cast<Component*>(panel)) component->Object().SetActive(true);
    };
    for (IPanel* panel : {static_cast<IPanel*>(Brieffing.Get()), static_cast<IPanel*>(PanelExit.Get()), Cinema.Get(), _dailyBonus.Get(),
                          _weeklyMissions.Get(), _settings.Get(), static_cast<IPanel*>(Shop().Get())})
        if (panel) activate(panel);
    pnlNoBombsEquiped->Init(std::move(onPressProceed));
    if (paneDownloadAddressables) paneDownloadAddressables->Hide();
}

void Map_UI::Show_UI_Hide_CinematicLines() {
    CinematicLines->Hide();
    if (_topPanelUI) _topPanelUI->Show(false);
}
