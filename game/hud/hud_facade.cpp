#include "game/hud/hud_facade.h"

#include "engine/sound/sound.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/hud/hud_results_arena.h"
#include "game/level/level_controller.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"
#include "game/shell/scene_parameters.h"

COMPONENT(HUD_Facade)

void HUD_Facade::OnFirstFrame() {
    for (SceneObject* part : {&HUD->Object(), &StartCounter->Object(), &Revive->Object(), &Results->Object(), &Pause->Object()})
        part->SetActive(true);
    HUD->Hide();
    if (!Game::IsArena()) return;
    SceneObject* results = Templates::Make("finish_result_scene");
    if (!results) return;
    results->GetTransform().SetPosition({-600, 70.72f, 0}); // beside the arena, with its own light
    _arenaResults = results->Get<HUD_NewResultsArena>();
    _arenaResults->Hide();
}
void HUD_Facade::TurnOnCanvas() { canvas->SetActive(true); }

void HUD_Facade::Init(Car_Player& player, std::function<void()> startLevel) {
    HUD->Init(player, [this] { PauseOpen(); });
    Pause->Init([this] { PauseResume(); }, [this] { PauseRetreate(); }, [this] { PauseRestart(); });
    StartCounter->Show(std::move(startLevel));
}
void HUD_Facade::ChangeBombsFill(float timeToNextBomb) {
    if (auto* controls = HUD->CurrentControlls()) controls->ChangeBombsFill(timeToNextBomb);
}
void HUD_Facade::DisableControls() {
    HUD->PickingBoosters->Stop();
    HUD->DisableJoysticControll();
    HUD->Hide();
}

void HUD_Facade::OnFrame() { HUD->Get<Widget>()->opacity = Pause->IsShowed() || Revive->IsShown() ? 0 : 1; }

void HUD_Facade::PauseOpen() {
    if (!Revive->IsShown() && Fight::IsGamePlay()) Pause->Show();
}
void HUD_Facade::PauseResume() {
    Game::OnStateChange(Game::GameState::Level);
    if (const auto* level = Level_Controller::Instance(); level && level->Player()) level->Player()->StopTurbo(); // null in the arena
}
void HUD_Facade::PauseRetreate() {
    if (Game::IsArena()) Game::LoadScene(Game::Scenes::ArenaLobby);
    else if (HUD_Pause_v2::LeadsOutOfTheGame()) Scenes::Load("ExitScene");
    else Game::LoadScene(Game::Scenes::Map);
}
void HUD_Facade::PauseRestart() {
    const auto& levels = Progress::levels();
    Game::LoadLevel(levels.LastLoad_Pack, levels.LastLoad_Level, Game::Scenes::Level);
}

void HUD_Facade::Result(Ref<const LevelTally> tally, float timeToShow) {
    HUD->Hide();
    _tally = tally;
    Start(Progress::Levels::IsTutorialLevel(tally->Pack, tally->Level) ? EndLesson() : ShowResults(timeToShow));
}
/// The tutorial level has no results to count, so it only shows a dialog.
Routine HUD_Facade::EndLesson() {
    co_await Seconds(2);
    HUD->Missions->HideAllMissions();
    HUD->Tutorial_Controller->tutorialStartLevel_HUD_Stage->Show();
}
Routine HUD_Facade::ShowResults(float timeToShow) {
    co_await Seconds(timeToShow);
    if (!_tally) co_return;
    HUD->Missions->HideAllMissions();
    int multiplier = 1;
    auto& game = Progress::game();
    if (++game.Results_MultiplierStandartShows >= GameConstants::Instance().Results_MultiplierCountToX5) {
        multiplier = 2;
        game.Results_MultiplierStandartShows = 0;
    }
    Game::OnStateChange(Game::GameState::Results);
    Results->Show(
        _tally, HUD->Missions->Main(), multiplier,
        [this](int rewardAdd) {
            LevelTally::PayExtra(rewardAdd);
            _rewardAdd += rewardAdd;
        },
        [this](HUD_Results::FuncEvents event) { OnClickFuncButton(event); });
}

void HUD_Facade::ResultArena(bool isWin, const HUD_Results::ArenaModel& arenaModel) {
    if (Pause->IsShowed()) Pause->ResumePress();
    PVP().End();
    Start(ShowArenaResults(isWin, arenaModel));
}
/// Shows the end of the fight and the final score for a moment before the results cover them.
Routine HUD_Facade::ShowArenaResults(bool isWin, HUD_Results::ArenaModel arenaModel) {
    {
        const Fight::Hold slow({.timeScale = 0.3f});
        Sound::PlayOnce("event:/UI/count_go");
        co_await RealSeconds(1.5f);
    }
    HUD->Hide();
    Game::OnStateChange(Game::GameState::Results);
    if (_arenaResults) _arenaResults->Show(isWin, arenaModel, [this](HUD_Results::FuncEvents event) { OnClickFuncButton(event); });
}

void HUD_Facade::OnClickFuncButton(HUD_Results::FuncEvents funcEvents) {
    using Event = HUD_Results::FuncEvents;
    if (std::exchange(_isLeaving, true)) return; // ignores a second press
    switch (funcEvents) {
    case Event::GoToGarage:
        ShowInterstitial();
        NoteFreedCar();
        Game::LoadScene(Game::Scenes::Garage);
        break;
    case Event::GoToMap:
        if (!Game::IsArena()) ShowInterstitial();
        NoteFreedCar();
        Game::LoadScene(Game::Scenes::Map);
        break;
    case Event::Restart: PauseRestart(); break;
    case Event::Arena_Lobby: Game::LoadSceneAtOnce(Game::Scenes::ArenaLobby); break;
    case Event::Arena_GetLoot: Game::LoadSceneAtOnce(Game::Scenes::ArenaPlayerLoot, LoadMode::Additive); break;
    default: throw std::invalid_argument("Undefine type: " + EnumName(funcEvents));
    }
}

void HUD_Facade::ShowInterstitial() {
    Game& game = Game::Instance();
    // No interstitial ad for a player who has just watched a rewarded one.
    if (_rewardAdd > 0 || game.CountWatchVideo < GameConstants::Instance().NeedWatchVideoForInterstitial) ++game.CountWatchVideo;
    else {
        game.CountWatchVideo = 0;
        LabCaveWrapper::Instance().ShowInterstitial();
    }
}

void HUD_Facade::NoteFreedCar() {
    if (!_tally || !_tally->IsOpenGarage) return;
    auto& parameters = SceneParameters::Instance();
    parameters.openAfterLoadScene_Garage = Game::OpenAfterLoadGarage::Cars;
    parameters.selectCarAfterLoadGarage = _tally->CarIdUnlockedByCompleteStageWithBoss;
    parameters.isPresentsCar = true;
}
