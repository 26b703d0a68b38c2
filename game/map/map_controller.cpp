#include "game/map/map_controller.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/purchaser.h"
#include "game/foundation/time_left.h"
#include "game/map/map_camera.h"
#include "game/services/addressables_wrapper.h"
#include "game/services/analytics_manager.h"
#include "game/services/game_center.h"
#include "game/services/network_manager.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"

COMPONENT(Map_Controller)

using State = Game::GameState;

namespace {
constexpr int ArenaPack = 2, FirstArena = 201, LastArena = 205;

void IfOnline(std::function<void()> action) {
    NetworkManager::Instance().CheckInternetReachabilityFunc(action, [] {
        if (TopBar()) TopBar()->ShowNoInternet();
    });
}

}

Map_Controller* Map_Controller::Instance() { return dynamic_cast<Map_Controller*>(MapView().Get()); }

// Coming to the map

void Map_Controller::OnCreated() {
    MapView() = this;
    LoadScenesLogger::Log(Game::Scenes::Map);
    Game::currentGameScene = Game::Scenes::Map;
    auto& levels = Progress::levels();
    if (levels.LastLoad_Pack == 0) levels.LastLoad_Pack = levels.LastLoad_Level = 1;
    Planet->Init();
    Planet->FastRotateToCurrentSelectedPackAndLevel();
    if (Game::CurrentState() != State::Map) Game::AddNextState(State::Map);
    _mapObserver = std::make_unique<MapObserver>(*UI);
    _mapObserver->Init();
    _cinematics->onStateCinematicInMap.Add(*_mapObserver, [this] { _mapObserver->OnShowCinematic(); });
    Purchaser_v2::onUnlockedBlock().Add(*this, [this](int block) {
        OnRoadRepaired(block);
        if (UI->Brieffing->IsShowed()) UI->Brieffing->ReInitContent(_currentPack, _currentLevel);
    });
}

void Map_Controller::OnEnabled() {
    auto& row = UI->BottomFunctionalUI();
    const auto bind = [this](ICustomButton& button, void (Map_Controller::*press)()) {
        button.onClick().Remove(*this);
        button.onClick().Add(*this, [this, press] { (this->*press)(); });
    };
    bind(row.ButtonGarage(), &Map_Controller::OnClickButtonGarage);
    bind(row.ButtonCinema(), &Map_Controller::OnClickButtonCinema);
    bind(row.ButtonLaunchPad(), &Map_Controller::OnClickButtonLaunchPad);
    bind(row.ButtonLibrary(), &Map_Controller::OnClickButtonLibrary);
    bind(row.ButtonArena(), &Map_Controller::OnClickButtonArena);
    bind(row.ButtonCenteringToCar(), &Map_Controller::OnClickCenteringToCar);
    if (auto* bar = UI_TopPane::Instance()) {
        bind(bar->ButtonDailyBonus(), &Map_Controller::OnClickButtonDailyBonus);
        bind(bar->ButtonWeeklyMissions(), &Map_Controller::OnClickButtonWeeklyMissions);
    }
    FollowWhatIsWon();
}

void Map_Controller::FollowWhatIsWon() {
    if (RewardUnboxing()) {
        RewardUnboxing()->onHideUnboxing().Remove(*this);
        RewardUnboxing()->onHideUnboxing().Add(*this, [this] { RefreshMarkers(); });
    }
    for (const auto& slot : Progress::slotsBoxUnlockingManager().slots)
        for (auto* event : {&slot->onInsertedBox, &slot->onUnlockedBox}) {
            event->Remove(*this);
            event->Add(*this, [this](int) { RefreshMarkers(); });
        }
    if (!UI->DailyBonus()) return;
    UI->DailyBonus()->onHide().Remove(*this);
    UI->DailyBonus()->onHide().Add(*this, [] {
        if (TopBar()) TopBar()->ReInit(false);
    });
}

void Map_Controller::OnMainView() {
    if (_mapObserver) _mapObserver->OnStateMap();
}

void Map_Controller::FollowBriefing() {
    UI->Init([this] { LoadCurrentPackLevel(); });
    Planet->MapCameraRotator->EventOnRotate.Add(*this, [this] {
        _isLed = false;
        UI->Brieffing->Hide();
    });
    const auto makeRoom = [this](bool isBriefed) {
        Planet->MapCameraRotator->LookPast(isBriefed);
        UI->BottomFunctionalUI().ButtonCenteringToCar().SwitchTo(!isBriefed);
    };
    UI->Brieffing->onShow().Add(*this, [makeRoom] { makeRoom(true); });
    UI->Brieffing->onHide().Add(*this, [makeRoom] { makeRoom(false); });
    UI->Brieffing->onPressStart.Add(*this, [this] { OnPressLevelPlayFromBreiffing(); });
}

Routine Map_Controller::Begin() {
    FollowBriefing(); // the player may be quick
    if (UI->TopPanelUI()) UI->TopPanelUI()->Show(false);
    CreatePlayerCarOnMap();
    co_await _cinematics->Start(_cinematics->PlayDue());
    if (_cinematics->IsLeaving()) co_return;
    if (auto* cinema = Planet->GetPlace(Place::Cinema)) cinema->Start(cinema->CinemaAnimShow());
    co_await NextFrame();
    co_await Start(ShowOffers());
    co_await Until([] { return Game::CurrentState() != State::Unboxing; });
    if (const Ref<Pane_NewContent> news = OpenNewContent()) {
        const auto isRead = [&news] { return !news || !news->IsShowed(); };
        co_await Until(isRead);
    }

    co_await Seconds(0.5f);
    Progress::levels().TryGenerateGiftBoxOnLevel();
    RefreshMarkers();
    SubmitScores();
    AskForRating();
    co_await Until([this] { return !UI->RateUsPanel() || !UI->RateUsPanel()->IsShowed(); });
    Start(GoOnFromLastLevel());
}

Routine Map_Controller::ShowOffers() {
    if (!MapOffers() || IsActiveTutorial()) co_return;
    MapOffers()->CheckSpecialOffers();
    const auto isClosed = [] { // and what was bought there has been presented
        return Game::CurrentState() != State::Unboxing && (!PanelNewSpecOffer() || !PanelNewSpecOffer()->IsShowed());
    };
    for (const auto show : {&IMapOffers::TryShowNewSpecOffers, &IMapOffers::TryShowAgainSpecOffers, &IMapOffers::TryShowSpecOffersBeforeRemove}) {
        co_await Until(isClosed); // the shop may have opened it, for an offer that has just come
        if (MapOffers()) (MapOffers().Get()->*show)();
    }
    co_await Until(isClosed);
}

Pane_NewContent* Map_Controller::OpenNewContent() {
    using Kind = Pane_NewContent::NewContent;
    auto& settings = Progress::settings();
    const std::tuple<Place, bool&, Kind> places[] = {{Place::Library, settings.libraryNewContentShowed, Kind::Library},
                                                     {Place::Cinema, settings.cinemaNewContentShowed, Kind::Cinema},
                                                     {Place::Arena, settings.arenaNewContentShowed, Kind::Arena},
                                                     {Place::Rocket, settings.launchpadNewContentShowed, Kind::Launchpad}};
    for (const auto& [place, isShowed, kind] : places) {
        const auto* building = Planet->GetPlace(place);
        if (isShowed || !building || !building->CanGoThere()) continue;
        auto* pane = Pane_NewContent::Load(UI->GetTransform());
        if (!pane) break;
        isShowed = true;
        pane->Show(kind);
        return pane;
    }
    return nullptr;
}

void Map_Controller::CreatePlayerCarOnMap() {
    auto& levels = Progress::levels();
    if (levels.LastLoad_Pack == ArenaPack && levels.LastLoad_Level >= FirstArena && levels.LastLoad_Level <= LastArena)
        levels.LastLoad_Level = FirstArena;
    const auto* car = CarsData::Instance().GetCarData(Progress::game().CurrentCarId);
    SceneObject* made = Templates::Make("map/car", &Planet->GetTransform());
    if (!made || !car) return;
    std::string shape = car->CarOnMap_Patch.substr(car->CarOnMap_Patch.rfind('/') + 1);
    std::error_code error;
    if (!std::filesystem::exists(Files::Assets() / "shapes" / (shape + ".txt"), error)) shape = "beetle";
    made->GetInChildren<Model>()->SetFile(shape);
    _carOnMap = made->Get<Map_CarOnMap>();
    const bool comesFromArena =
        (levels.LastLoad_Pack == ArenaPack && levels.LastLoad_Level == FirstArena) || Game::PreviousScene() == Game::Scenes::ArenaLobby;
    auto* arena = comesFromArena ? Planet->GetPlace(Place::Arena) : nullptr;
    auto* item = Planet->GetLevel_ItemByPackAndLevel(levels.LastLoad_Pack, levels.LastLoad_Level);
    if (!arena && (!item || item->IsLocked())) return;
    _carOnMap->SetOnLevel(arena ? arena->CarConnector() : item->CarConnector(), false);
    made->SetActive(true);
    if (arena) Planet->MapCameraRotator->RotateToTargetRotFast(arena->GetTransform().Rotation());
}

Map_PlaceMarker* Map_Controller::ArenaOfCar() const {
    auto* arena = Planet->GetPlace(Place::Arena);
    return arena && _carOnMap && _carOnMap->IsStayOnThisTransform(arena->CarConnector()) ? arena : nullptr;
}

void Map_Controller::DriveTo(int pack, int level) {
    Progress::levels().LastLoad_Pack = pack;
    Progress::levels().LastLoad_Level = level;
    Planet->SetSelectedPackAndLevel(pack, level);
    Planet->RotateTo(pack, level);
    auto* item = Planet->GetLevel_ItemByPackAndLevel(pack, level);
    if (!_carOnMap || !item) return;
    _carOnMap->Object().SetActive(true);
    _carOnMap->SetOnLevel(item->CarConnector(), true);
}

Routine Map_Controller::GoOnFromLastLevel() {
    using Open = Game::OpenAfterLoadMap;
    auto& levels = Progress::levels();
    auto& game = Game::Instance();
    const int pack = levels.LastLoad_Pack, level = levels.LastLoad_Level;
    const auto last = levels.GetLevel(pack, level);
    if (last && last->LevelNextAnim) Start(NextLevel_Animation());
    else Start(NextLevels_AnimationIfBug());
    levels.BoxOnLevel_AnimationNeedShow = false;

    const int openPack = game.openAfterLoadScene_Map_Pack, openLevel = game.openAfterLoadScene_Map_Level;
    switch (game.openAfterLoadScene_Map) {
    case Open::None:
        if (_isLed && !ArenaOfCar()) Planet->RotateTo(pack, level);
        break;
    case Open::RotateToLevel:
        if (_isLed) Planet->FastRotateTo(openPack, openLevel);
        break;
    case Open::RotateToLevelAndShowBrieffing:
        Planet->FastRotateTo(openPack, openLevel);
        OnLevelPress(openPack, openLevel);
        break;
    case Open::RotateToLevelAfterWinLevel:
        if (_isLed) Planet->FastRotateTo(pack, level);
        co_await Seconds(last && last->Complate ? _timeToGoToNextLevel : _timeWaitShowingCompleteLevel);
        if (!last || last->StarsCurrent <= 0) break;
        co_await Until([] { return Game::CurrentState() == State::Map; });
        if (GoOn()) co_await Seconds(1);
        break;
    default: break;
    }
    game.openAfterLoadScene_Map = Open::None;
    if (!MapOffers()) co_return;
    if (Game::CurrentState() == State::Map) MapOffers()->TryShow();
    co_await NextFrame();
    if (MapOffers()) MapOffers()->CheckCountPlayLevelsEventCurrentCar();
}

bool Map_Controller::GoOn() {
    const auto& levels = Progress::levels();
    const int pack = levels.LastLoad_Pack, level = levels.LastLoad_Level;
    const auto last = levels.GetLevel(pack, level);
    return _isLed && last && last->StarsCurrent > 0 && UI->Brieffing->ButsNextLevel().TryGoToNextLevel(pack, level);
}

Routine Map_Controller::NextLevel_Animation() {
    auto& levels = Progress::levels();
    auto* item = Planet->GetLevel_ItemByPackAndLevel(levels.LastLoad_Pack, levels.LastLoad_Level);
    levels.GetCurrentLevel()->LevelNextAnim = false;
    if (!item) co_return;
    const Ref<Map_Level_Item> done = item;
    co_await Seconds(0.5f);
    Templates::Make("GFX_confeti", &done->CarConnector());
    done->ReInit();
    co_await NextFrame();
    Start(NextLevels_AnimationIfBug());
    done->SetLevelNext_Animator();
}

Routine Map_Controller::NextLevels_AnimationIfBug() {
    co_await NextFrame();
    for (const auto& [pack, level] : Progress::levels().PackLevelPairsEnurable()) {
        if (!std::exchange(level->LevelNextAnim, false)) continue;
        const auto* config = LevelsConfig::Instance().GetLevelInfoByPackAndLevelId(pack->Pack, level->Level);
        if (auto* item = config ? Planet->GetLevel_ItemByPackAndLevel(pack->Pack, config->Level) : nullptr) item->ReInit();
        co_await NextFrame();
    }
}

void Map_Controller::AskForRating() {
    auto& game = Progress::game();
    const auto third = Progress::levels().GetLevel(1, 3);
    if (!third || third->StarsCurrent <= 0) return;
    // Who is quick, or comes to look for a level, is asked another time.
    const bool wantsLevel = Game::Instance().openAfterLoadScene_Map == Game::OpenAfterLoadMap::RotateToLevelAndShowBrieffing;
    if (Game::CurrentState() != State::Map || wantsLevel) return;
    if (game.RateUs_Shows <= 0) {
        ++game.RateUs_Shows;
        WrapperForNewAndroidRateUs::instance().Show();
    } else if (!game.isClickedRateUs && IsTimeUp(game.dateTimeEndToShowRateUs - Game::timeNow()) && UI->RateUsPanel()) {
        game.dateTimeEndToShowRateUs = Game::timeNow().AddDays(1);
        UI->RateUsPanel()->Show();
    }
}

void Map_Controller::SubmitScores() {
    auto& game = Progress::game();
    const auto submit = [](int score, int& submitted, void (*send)(int)) {
        if (score <= submitted) return;
        send(score);
        submitted = score;
    };
    submit(game.EnemiesKilled, game.LastSubmitedEnemiesKilled, &GameCenter::SubmitScore_EnemiesKilled);
    submit(game.CivilsKilled, game.LastSubmitedCivilsKilled, &GameCenter::SubmitScore_CivilsKilled);
    submit(game.ResourcesCollected, game.LastSubmitedResourcesCollected, &GameCenter::SubmitScore_ResourcesCollected);
    submit(game.RubiesCollected, game.LastSubmitedRubiesCollected, &GameCenter::SubmitScore_RubiesCollected);
}

void Map_Controller::RefreshMarkers() {
    Planet->RefreshMarkersOfPlaces();
    if (MapMarkerSystem()) MapMarkerSystem()->ReInit();
    else Planet->RefreshAllArrowInBlocks();
}

void Map_Controller::OnRoadRepaired(int blockId) {
    if (auto* block = Planet->GetBlockLevelByID(blockId)) block->PlayAnimationUnlockBlockLevel();
    const auto level = LevelsConfig::Instance().GetPackAndLevelByBlockedId(blockId);
    OnLevelOpened(level.Pack, level.Level);
}

void Map_Controller::OnLevelOpened(int pack, int level) {
    if (auto* item = Planet->GetLevel_ItemByPackAndLevel(pack, level)) item->ReInit();
    RefreshMarkers();
    if (Progress::levels().IsUnlockedLevel(pack, level)) DriveTo(pack, level);
}

// Into a level

void Map_Controller::OnLevelPress(int pack, int level) {
    auto& levels = Progress::levels();
    _isLed = false;
    _currentPack = pack;
    _currentLevel = level;
    const auto* config = LevelsConfig::Instance().GetLevelInfo(pack, level);
    const auto saved = levels.GetLevel(pack, level);
    if (!config || !saved) return;
    if (config->type == LevelsConfig::LevelClass::Types::Arena) {
        IfOnline([] { Game::LoadScene(Game::Scenes::ArenaLobby, State::ArenaLobby, true); });
        return;
    }
    if (!saved->Locked || saved->InUnLockedByCheat) {
        UI->Brieffing->Show();
        UI->Brieffing->ReInitContent(pack, level);
    } else {
        UI->Brieffing->Hide();
    }
    if (levels.IsUnlockedLevel(pack, level)) DriveTo(pack, level);
}

void Map_Controller::OnPressLevelPlayFromBreiffing() {
    const auto saved = Progress::levels().GetLevel(_currentPack, _currentLevel);
    if (!saved || saved->Locked) return;
    const auto car = Progress::cars().GetCarInfo(Progress::game().CurrentCarId);
    if (car && car->IsEquipped(AbstractEquipment::EquipmentType::Bomb)) LoadCurrentPackLevel();
    else UI->pnlNoBombsEquiped->Show();
}

void Map_Controller::LoadCurrentPackLevel() {
    if (Progress::Levels::GetLevelState_IsLockedComingSoon(_currentPack, _currentLevel)) {
        Log::Error("Level will be not loaded because level is locked ( coming soon )");
        return;
    }
    Start(CheckContent(_currentPack, _currentLevel)); // another tap meanwhile doesn't change the level that was chosen
}

Routine Map_Controller::CheckContent(int pack, int level) {
    auto& content = AddressablesWrapper::Instance();
    co_await content.Start(content.CheckDonwloadedGroupLevels(pack, level));
    if (content.checkDonwloadedGroupLevels() || !UI->paneDownloadAddressables) {
        LoadLevels(pack, level);
        co_return;
    }
    std::vector<int> packs = {pack};
    if (pack == 1 || pack == 2) packs = {1, 2};
    const std::function<void()> load = [this, pack, level] { LoadLevels(pack, level); };
    UI->paneDownloadAddressables->Show(packs, load);
}

void Map_Controller::LoadLevels(int pack, int level) {
    Log::Info("LoadCurrentPackLevel LoadLevel");
    Game::LoadLevel(pack, level, Game::Scenes::Level);
}

// The places at the bottom, and the buttons above

void Map_Controller::OnClickButtonGarage() {
    GameFuncs::Instance().DoActionAfterOneFrame([] { Game::LoadScene(Game::Scenes::Garage, State::Garage, true); });
}
void Map_Controller::AfterTurnTo(Place place, std::function<void()> action) {
    UI->Brieffing->Hide();
    if (const auto* building = Planet->GetPlace(place)) Planet->MapCameraRotator->RotateToTargetRot(building->GetTransform().Rotation());
    GameFuncs::Instance().DoActionAfterTime(TIME_TO_ACTION_ON_START_ROTATE, [action = std::move(action)] {
        if (Game::CurrentState() == State::Map) action(); // unless the player has opened something else meanwhile
    });
}
void Map_Controller::OnClickButtonCinema() {
    AfterTurnTo(Place::Cinema, [self = Ref<Map_Controller>(this)] {
        if (self && self->UI->Cinema) self->UI->Cinema->Show();
    });
}
void Map_Controller::OnClickButtonLaunchPad() {
    AfterTurnTo(Place::Rocket, [] { Game::LoadScene(Game::Scenes::LaunchPad, State::LaunchPad, true); });
}
void Map_Controller::OnClickButtonLibrary() {
    GameFuncs::Instance().DoActionAfterFrame(3, [] { Game::LoadScene(Game::Scenes::Library, State::Library, true); });
}
void Map_Controller::OnClickButtonArena() {
    GameFuncs::Instance().DoActionAfterFrame(3, [] { IfOnline([] { Game::LoadScene(Game::Scenes::ArenaLobby, State::ArenaLobby, true); }); });
}
void Map_Controller::OnClickCenteringToCar() {
    if (const auto* arena = ArenaOfCar()) Planet->MapCameraRotator->RotateToTargetRot(arena->GetTransform().Rotation());
    else Planet->RotateTo(Progress::levels().LastLoad_Pack, Progress::levels().LastLoad_Level);
    UI->Brieffing->Hide();
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::lobby, AnalyticsManager::EventAction::clicks, "car_focus", -1);
}
void Map_Controller::OnClickButtonDailyBonus() {
    if (UI->DailyBonus()) UI->DailyBonus()->Show();
}
void Map_Controller::OnClickButtonWeeklyMissions() {
    if (UI->WeeklyMissions()) UI->WeeklyMissions()->Show();
}
