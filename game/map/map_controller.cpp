#include "game/map/map_controller.h"

#include "engine/core/log.h"
#include "game/contracts/markers.h"
#include "game/data/config/cars.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/rewards.h"
#include "game/map/map_camera.h"
#include "game/services/addressables_wrapper.h"
#include "game/services/analytics_manager.h"
#include "game/services/network_manager.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/shell/scene_parameters.h"
#include "game/shell/screens.h"

COMPONENT(Map_Controller)

using State = Game::GameState;

namespace {
constexpr int FirstArena = 201; // level number that represents all arenas on the map

Ref<Map_Controller> theMap;

void IfOnline(std::function<void()> action) {
    NetworkManager::Instance().CheckInternetReachabilityFunc(action, [] { TopBar()->ShowNoInternet(); });
}
}

Map_Controller* Map_Controller::Instance() { return theMap.Get(); }

// Opening the map

void Map_Controller::OnCreated() {
    theMap = this;
    LoadScenesLogger::Log(Game::Scenes::Map);
    Game::currentGameScene = Game::Scenes::Map;
    auto& levels = Progress::levels();
    if (levels.LastLoad_Pack == 0) levels.LastLoad_Pack = levels.LastLoad_Level = 1;
    Planet->Init();
    Planet->FastRotateToCurrentSelectedPackAndLevel();
    UI->BottomFunctionalUI().onShow().Add(*this, [this] { UI->Locations->Show(); });
    UI->BottomFunctionalUI().onHide().Add(*this, [this] { UI->Locations->Hide(); });
    Screens::Open(*this);
    RoadOffer()->onShow().Add(*this, [this] { UI->BottomFunctionalUI().Hide(); });
    RoadOffer()->onHide().Add(*this, [this] {
        if (Game::CurrentState() == State::Briffing) UI->BottomFunctionalUI().Show();
    });
    Rewards::onRoadOpened().Add(*this, [this](int block) {
        OnRoadRepaired(block);
        if (UI->Brieffing->IsShowed()) UI->Brieffing->ReInitContent(_currentPack, _currentLevel);
    });
    BindButtons();
}

void Map_Controller::BindButtons() {
    auto& row = UI->BottomFunctionalUI();
    row.ButtonGarage().onClick().Add(*this, &Map_Controller::OnClickButtonGarage);
    row.ButtonCinema().onClick().Add(*this, &Map_Controller::OnClickButtonCinema);
    row.ButtonLaunchPad().onClick().Add(*this, &Map_Controller::OnClickButtonLaunchPad);
    row.ButtonLibrary().onClick().Add(*this, &Map_Controller::OnClickButtonLibrary);
    row.ButtonArena().onClick().Add(*this, &Map_Controller::OnClickButtonArena);
    row.ButtonCenteringToCar().onClick().Add(*this, &Map_Controller::OnClickCenteringToCar);
}

// Interaction with other screens

std::optional<TopBarParts> Map_Controller::BarParts() const {
    return TopBarParts{.button = TopBarParts::Button::Settings, .leftPanel = true, .stars = true, .missions = true, .boxes = true, .shop = true};
}

void Map_Controller::OnTop() {
    UI->BottomFunctionalUI().Show();
    MapOffers()->TryShow();
}

void Map_Controller::OnCovered(Cover) {
    UI->Brieffing->Hide();
    UI->BottomFunctionalUI().Hide();
    MapOffers()->Hide();
    UI->pnlNoBombsEquiped->Hide();
}

void Map_Controller::Back() {
    if (Screens::IsSceneCovered()) return; // covered by a dialog that has to be answered first
    Game::LoadScene(Game::Scenes::Garage);
}

void Map_Controller::FollowBriefing() {
    UI->pnlNoBombsEquiped->Init([this] { LoadCurrentPackLevel(); });
    Planet->MapCameraRotator->EventOnRotate.Add(*this, [this] {
        _isUntouched = false;
        UI->Brieffing->Hide();
    });
    const auto makeRoom = [this](bool isBriefed) {
        Planet->MapCameraRotator->ShiftView(isBriefed);
        UI->BottomFunctionalUI().ButtonCenteringToCar().SwitchTo(!isBriefed);
    };
    UI->Brieffing->onShow().Add(*this, [makeRoom] { makeRoom(true); });
    UI->Brieffing->onHide().Add(*this, [makeRoom] { makeRoom(false); });
    UI->Brieffing->onPressStart.Add(*this, [this] { OnPressLevelPlayFromBreiffing(); });
}

// Placing and moving the player's car

void Map_Controller::CreatePlayerCarOnMap() {
    auto& levels = Progress::levels();
    const auto* last = LevelsConfig::Instance().GetLevelInfo(levels.LastLoad_Pack, levels.LastLoad_Level);
    const bool isAtArena = last && last->type == LevelsConfig::LevelClass::Types::Arena;
    if (isAtArena) levels.LastLoad_Level = FirstArena;
    const std::string& art = CarsData::Instance().GetCarData(Progress::game().CurrentCarId)->CarOnMap_Patch;
    _carOnMap = Templates::Make("map/car", &Planet->GetTransform())->Get<Map_CarOnMap>();
    _carOnMap->GetInChildren<Model>()->SetFile(art.substr(art.rfind('/') + 1));
    auto* arena = isAtArena ? Planet->GetPlace(Place::Arena) : nullptr;
    auto* item = Planet->GetLevel_ItemByPackAndLevel(levels.LastLoad_Pack, levels.LastLoad_Level);
    if (!arena && (!item || item->IsLocked())) return;
    _carOnMap->SetOnLevel(arena ? arena->CarConnector() : item->CarConnector(), false);
    _carOnMap->Object().SetActive(true);
    if (arena) Planet->MapCameraRotator->RotateToTargetRotFast(arena->GetTransform().Rotation());
}

Map_PlaceMarker* Map_Controller::ArenaOfCar() const {
    auto* arena = Planet->GetPlace(Place::Arena);
    return _carOnMap->IsStayOnThisTransform(arena->CarConnector()) ? arena : nullptr;
}

void Map_Controller::TurnToCar() const {
    if (const auto* arena = ArenaOfCar()) Planet->MapCameraRotator->RotateToTargetRot(arena->GetTransform().Rotation());
    else Planet->RotateTo(Progress::levels().LastLoad_Pack, Progress::levels().LastLoad_Level);
}

void Map_Controller::DriveTo(int pack, int level) {
    Planet->SetSelectedPackAndLevel(pack, level);
    Planet->RotateTo(pack, level);
    auto* item = Planet->GetLevel_ItemByPackAndLevel(pack, level);
    if (!item) return;
    _carOnMap->Object().SetActive(true);
    _carOnMap->SetOnLevel(item->CarConnector(), true);
}

// Opening roads and levels

void Map_Controller::OnRoadRepaired(int blockId) {
    if (auto* block = Planet->GetBlockLevelByID(blockId)) block->PlayAnimationUnlockBlockLevel();
    const auto level = LevelsConfig::Instance().GetPackAndLevelByBlockedId(blockId);
    OnLevelOpened(level.Pack, level.Level);
}

void Map_Controller::OnLevelOpened(int pack, int level) {
    if (auto* item = Planet->GetLevel_ItemByPackAndLevel(pack, level)) item->ReInit();
    MapMarkerSystem()->ReInit();
    if (Progress::levels().IsUnlockedLevel(pack, level)) DriveTo(pack, level);
}

// Starting a level

void Map_Controller::OnLevelPress(int pack, int level) {
    auto& levels = Progress::levels();
    _isUntouched = false;
    _currentPack = pack;
    _currentLevel = level;
    const auto* config = LevelsConfig::Instance().GetLevelInfo(pack, level);
    const auto saved = levels.GetLevel(pack, level);
    if (!config || !saved) return;
    if (config->type == LevelsConfig::LevelClass::Types::Arena) {
        IfOnline([] { Game::LoadScene(Game::Scenes::ArenaLobby); });
        return;
    }
    if (!saved->Locked || saved->InUnLockedByCheat) {
        UI->Brieffing->Show();
        UI->Brieffing->ReInitContent(pack, level);
    } else {
        UI->Brieffing->Hide();
    }
    if (!levels.IsUnlockedLevel(pack, level)) return;
    DriveTo(pack, level);
    SceneParameters::Instance().isLevelChosen = true;
}

void Map_Controller::GoToLevel(int pack, int level) {
    Planet->RotateTo(pack, level);
    OnLevelPress(pack, level);
}

void Map_Controller::OnPressLevelPlayFromBreiffing() {
    const auto saved = Progress::levels().GetLevel(_currentPack, _currentLevel);
    if (!saved || saved->Locked) return;
    const auto car = Progress::cars().GetCarInfo(Progress::game().CurrentCarId);
    if (car && car->IsEquipped(EquipmentType::Bomb)) LoadCurrentPackLevel();
    else UI->pnlNoBombsEquiped->Show();
}

void Map_Controller::LoadCurrentPackLevel() {
    if (Progress::Levels::GetLevelState_IsLockedComingSoon(_currentPack, _currentLevel)) {
        Log::Error("Level will be not loaded because level is locked ( coming soon )");
        return;
    }
    Start(CheckContent(_currentPack, _currentLevel)); // passed as copies: the player may tap another level during the check
}

Routine Map_Controller::CheckContent(int pack, int level) {
    auto& content = AddressablesWrapper::Instance();
    co_await content.Start(content.CheckDonwloadedGroupLevels(pack, level));
    if (content.checkDonwloadedGroupLevels()) LoadLevels(pack, level);
    else UI->paneDownloadAddressables->Show(pack, [this, pack, level] { LoadLevels(pack, level); });
}

void Map_Controller::LoadLevels(int pack, int level) {
    Log::Info("LoadCurrentPackLevel LoadLevel");
    SceneParameters::Instance().isLevelChosen = false;
    Game::LoadLevel(pack, level, Game::Scenes::Level);
}

// The buttons of the bottom row

void Map_Controller::OnClickButtonGarage() {
    GameFuncs::Instance().DoActionAfterOneFrame([] { Game::LoadScene(Game::Scenes::Garage); });
}
void Map_Controller::AfterTurnTo(Place place, std::function<void()> action) {
    UI->Brieffing->Hide();
    Planet->MapCameraRotator->RotateToTargetRot(Planet->GetPlace(place)->GetTransform().Rotation());
    _openingPlace.Stop(); // a newer choice replaces the last one
    _openingPlace = GameFuncs::Instance().DoActionAfterTime(TIME_TO_ACTION_ON_START_ROTATE, [action = std::move(action)] {
        if (Game::CurrentState() == State::Map && !Screens::IsSceneCovered()) action(); // the player may have opened something else by now
    });
}
bool Map_Controller::IsIdle() const { return Game::CurrentState() == State::Map && !Screens::IsSceneCovered() && !_openingPlace.IsRunning(); }
void Map_Controller::OnClickButtonCinema() {
    AfterTurnTo(Place::Cinema, [self = Ref<Map_Controller>(this)] {
        if (self) self->UI->Cinema->Show();
    });
}
void Map_Controller::OnClickButtonLaunchPad() {
    AfterTurnTo(Place::Rocket, [] { Game::LoadScene(Game::Scenes::LaunchPad); });
}
void Map_Controller::OnClickButtonLibrary() {
    GameFuncs::Instance().DoActionAfterFrame(3, [] { Game::LoadScene(Game::Scenes::Library); });
}
void Map_Controller::OnClickButtonArena() {
    GameFuncs::Instance().DoActionAfterFrame(3, [] { IfOnline([] { Game::LoadScene(Game::Scenes::ArenaLobby); }); });
}
void Map_Controller::TurnToCountry(int pack) {
    _isUntouched = false;
    UI->Brieffing->Hide();
    Planet->RotateTo(pack, LevelsConfig::Instance().GetPack(pack)->Levels.front().Level);
}
void Map_Controller::OnClickCenteringToCar() {
    TurnToCar();
    UI->Brieffing->Hide();
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::lobby, AnalyticsManager::EventAction::clicks, "car_focus", -1);
}
