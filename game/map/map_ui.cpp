#include "game/map/map_ui.h"

#include "game/contracts/items.h"
#include "game/map/map_buildings.h"
#include "game/shell/game.h"
#include "game/shell/scene_parameters.h"

COMPONENT(MapBottomFunctionalUI)
COMPONENT(PanelNoBombsEquiped)
COMPONENT(Map_UI_PanelExit)
COMPONENT(Map_UI)

void MapBottomFunctionalUI::ShowOpenPlaces() {
    using Place = Map_PlaceMarker::Place;
    _btnCinema->Object().SetActive(Map_PlaceMarker::IsOpen(Place::Cinema));
    _btnLaunchPad->Object().SetActive(Map_PlaceMarker::IsOpen(Place::Rocket));
    _btnLibrary->Object().SetActive(Map_PlaceMarker::IsOpen(Place::Library));
    _btnArena->Object().SetActive(Map_PlaceMarker::IsOpen(Place::Arena));
}

PanelNoBombsEquiped* PanelNoBombsEquiped::Spawn(Transform* parent) {
    SceneObject* made = Templates::Make("pane_noBombs", parent);
    return made ? made->Get<PanelNoBombsEquiped>() : nullptr;
}

void PanelNoBombsEquiped::OnCreated() {
    _btnEquipBomb->onClick.Add(*this, [] {
        SceneParameters::Instance().selectFilerAfterLoadSceneGarage = EquipmentType::Bomb;
        Game::OpenGarage(Game::OpenAfterLoadGarage::Equipments);
    });
    _btnProceed->onClick.Add(*this, [this] {
        Hide();
        if (_onPressProceed) _onPressProceed();
    });
}

void Map_UI_PanelExit::OnCreated() {
    ExitYes_But->onClick.Add(*this, [this] { ExitYes_Press(); });
    ExitNo_But->onClick.Add(*this, [this] { Hide(); });
}
void Map_UI_PanelExit::ExitYes_Press() { Scenes::Load("ExitScene"); }
void Map_UI_PanelExit::GoToMap() {
    Hide();
    Game::LoadMapOrCutScene();
}
