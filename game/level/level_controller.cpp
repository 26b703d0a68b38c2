#include "game/level/level_controller.h"

#include "engine/app/app.h"
#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "game/actors/car_civil_train.h"
#include "game/actors/car_sounds.h"
#include "game/actors/turbo_bite.h"
#include "game/data/equipment_loan.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/level/camera_controller.h"
#include "game/level/check_points.h"
#include "game/level/collectibles.h"
#include "game/level/factories.h"
#include "game/level/prizes.h"
#include "game/level/resource_pickups.h"
#include "game/level/shock_in_radius.h"
#include "game/level/spawn_points.h"
#include "game/services/ads_banners.h"
#include "game/services/analytics_manager.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"

COMPONENT(Level_Controller)

using Moment = ILevelCinematic::Moment;

void Level_Controller::OnCreated() {
    _instance = this;
    const auto& levels = Progress::levels();
    const int pack = Tally.Pack = levels.LastLoad_Pack, level = Tally.Level = levels.LastLoad_Level;
    isTutorialLevel = levels.IsTutorialLevel(pack, level);
    isContollTutorialLevel = pack == 1 && level == 3;
    LevelInfo = LevelsConfig::Instance().GetLevelInfo(pack, level);
    if (const auto saved = levels.GetCurrentLevel()) Tally.CurrentStageIndex = saved->GetStageToPlay();
    Fight::onKill().Add(*this, [this](const Fight::Kill& kill) { CountKill(kill); });
    AbstractLevelController::OnCreated();
}

void Level_Controller::OnFirstFrame() { Start(Begin()); }
void Level_Controller::OnFrame() {
    if (Fight::IsClockRunning()) Tally.seconds += Time::Delta();
    if (Fight::IsOver()) Tally.PayOut();
}
/// Ends the level when it's won or lost. Late in the frame all kills have been counted, so a player who wins and dies in the same frame wins.
void Level_Controller::OnLateFrame() {
    if (IsWon()) OnWinLevel();
    else if (Fight::IsGamePlay() && _player && _player->IsDeath() && !_playerReviveSystem->IsCanRevive()) FailLevel();
}

void Level_Controller::OnCreatedAlien(Car_Enemy& enemy) {
    enemy.SetTeam(Teams::Team_2);
    AbstractLevelController::OnCreatedAlien(enemy);
}
void Level_Controller::OnCreatedCivil(Car_Civil& civil) {
    civil.SetTeam(dynamic_cast<CarCivilTrain*>(&civil) ? Teams::Team_2 : Teams::Team_3); // enemies would hunt trains that aren't on their team
    AbstractLevelController::OnCreatedCivil(civil);
}

Routine Level_Controller::Begin() {
    _startPoint = Scenes::FindFirst<PlayerStartPoint>();
    if (!_startPoint) {
        Log::Error("ERROR! Need ADD PlayerStartPoint!");
        co_return;
    }
    _cameraControllerSystem->SetStartPosition(_startPoint->Position());
    _hud = Scenes::FindFirst<IHUD_Facade>(Scenes::Which::All);
    _hud->TurnOnCanvas();
    if (FindCinematic(Moment::Cocoon) || FindCinematic(Moment::BossIntro)) co_await Start(PlayBeginning());
    for (const Moment moment : {Moment::Cocoon, Moment::BossIntro}) // cut scenes cover the empty road until the player's car appears
        if (const auto cinematic = FindCinematic(moment)) cinematic->Leave();

    MakePlayer();
    if (!_player) co_return;
    ReviveInit();
    _collectibles->Init();
    _resources->Init();
    Scenes::FindFirst<BonusCollectibles_Controller>()->Init(_collectibles.Get());
    if (!isTutorialLevel) ChooseControls();
    Missions->Init(Tally.Pack, Tally.Level);
    Missions->SetActiveAllMissions();
    co_await NextFrame();

    AliensFactory->onDead.Add(*this, [this](Car_Enemy& enemy) { EnemyDead(enemy); });
    AliensFactory->Init({Tally.Pack, Tally.Level, LevelInfo, isTutorialLevel, LevelInfo ? Missions->MainMission().InvaderLimit() : std::nullopt},
                        _player.Get());
    CivilFactory->onDead.Add(*this, [this](Car_Civil& civil) { CarDead(civil, LevelInfo ? LevelInfo->CivilsPercent : 0); });
    if (LevelInfo)
        for (auto* train : Scenes::FindAll<CarCivilTrain>()) train->MakeWagons(LevelInfo->TrainConfig);
    CivilFactory->InitCivils(Scenes::FindAll<Car_Civil>());
    MusicDistToEnemy->PlayRandomMusic();
    MusicDistToEnemy->Init(_player);
    DoubleKill->Init(_hud.Get());
    Input::SetMultiTouch(true);
    ControllerADSBanners::Instance().SomeSetBidstakOrGadsme();
    PlacePrizes(LevelInfo ? LevelInfo->RocketPartID : -1);
}

Ref<ILevelCinematic> Level_Controller::FindCinematic(Moment moment) {
    for (auto* cinematic : Scenes::FindAll<ILevelCinematic>())
        if (cinematic->When() == moment) return cinematic;
    return {};
}

Routine Level_Controller::PlayBeginning() {
    const auto isSeen = [] { return !Scenes::Find("Preloader"); };
    if (!isSeen()) co_await Until(isSeen);
    if (FindCinematic(Moment::Cocoon)) co_await PlayCinematic(Moment::Cocoon, "cinematic_cocoon_skip");
    else co_await PlayCinematic(Moment::BossIntro, "");
    _hud->SetTutorialCinematicLines(false, {}, "");
}

Wait Level_Controller::PlayCinematic(Moment moment, std::string nameForStatistics) {
    const Ref<ILevelCinematic> cinematic = FindCinematic(moment);
    if (!cinematic) return NextFrame();
    CinematicStart = true;
    const auto skip = [cinematic] {
        if (cinematic) cinematic->Skip();
    };
    _hud->SetTutorialCinematicLines(true, skip, nameForStatistics);
    cinematic->Play([self = Ref<Level_Controller>(this)] {
        if (self) self->CinematicStart = false;
    });
    return Until([this] { return !CinematicStart; });
}

void Level_Controller::MakePlayer() {
    const auto car = Progress::cars().GetCurrentCar();
    if (!car) return;
    const ProgressPlayerModel model(Teams::Team_1, *car, Progress::equipments());
    EquipmentLoan::Mount(model);
    _player = PlayersFactory->Create(model.CarData(), model.Team());
    if (!_player) return;
    _player->GetTransform().SetPose(_startPoint->GetTransform().GetPose());
    Connect(*_player, *_hud, isTutorialLevel);
    _player->SetSoundListener(*studioListener);
    _player->Init();
    if (auto* bombs = _player->BombSystem()) bombs->IsSpending = !isTutorialLevel;
    _player->ReInitEquipments(model);
    ListenToPlayer();
    _player->isCanTakeDmg = true;
    if (LevelInfo) _player->damageFactor = LevelInfo->PlayerDamageFactor;
    _cameraControllerSystem->SetTrackObject(*_player);
    if (!isTutorialLevel) Templates::Make("level/mission_shauts", &_player->GetTransform()); // the tutorial has its own instructions
}

/// Lets the player choose the touch controls: once, in the level that teaches steering, and only on touch screens. Then counts down to
/// the start.
void Level_Controller::ChooseControls() {
    if (!isContollTutorialLevel || Progress::tutorial().IsViewedControlTypes || !Input::HasFingers()) return InitHUD();
    _hud->ChooseControls([self = Ref<Level_Controller>(this)](int type) {
        Progress::tutorial().IsViewedControlTypes = true;
        Progress::settings().TypeControll = type;
        if (self) self->InitHUD();
    });
}

void Level_Controller::InitHUD() {
    _hud->Init(*_player, [this] { StartLevel(); });
}

void Level_Controller::StartLevel() {
    onStartLevel();
    Missions->Begin(*this);
    AnalyticsManager::LogEventFA("start_race");
    _hud->StartLevel();
    if (_player->carSound) _player->carSound->PlayOneShotByEvent(CarSound::PlayerEvents::Startup, _player->Position());
    if (_player->EatAnimator) {
        _player->EatAnimator->SetBool("is_ATTACK", false);
        _player->EatAnimator->SetTrigger("is_VOICE_01");
    }
    BeginPlay();
    Missions->AdvanceClock(0);                // shows the time from the first frame
    if (!App::IsFocused()) _hud->PauseOpen(); // the player switched to another window during loading
    Tally.deadEnemies = 0;
}

Car_Player* Level_Controller::PlayerIn(const Collider& other) {
    Car_Player* player = _instance && Fight::IsGamePlay() ? _instance->Player() : nullptr;
    return player && other.Object().Id() == player->Object().Id() && !player->IsDeath() ? player : nullptr;
}

void Level_Controller::AddMissionCounter(MissionType type, float count) {
    if (!Fight::IsOver()) Missions->AddMissionCounter(type, count);
}

void Level_Controller::ReviveInit() {
    // The car respawns where it was wrecked. If it fell out of the world, it respawns at the center of the level.
    _playerReviveSystem = std::make_unique<MissionLevelCarReviveSystem>(*_player, 1, Ref<IReadOnlyTransform>(_player.Get()), 10.0f);
    const std::string seconds = Localizator::ByKey("S");
    _playerReviveSystem->onStartWaitToRevive.Add(*this, [this] {
        if (Fight::IsOver()) return;
        if (!_reviveTimer.IsRunned()) _reviveTimer.Run(_playerReviveSystem->delayToRevive); // a failed rewarded ad brings no extra time
        _hud->ShowRevive([this] { _playerReviveSystem->Revive(); },
                         [this] { _player->KillCompletely(); }, // after a failed ad: `onDead` fires again, which shows the offer to revive again
                         [this] { FailLevel(); });
    });
    _reviveTimer.onTick.Add(*this, [this, seconds](int milliseconds) {
        const int left = std::clamp(milliseconds / 1000, 0, int(_playerReviveSystem->delayToRevive));
        _hud->SetReviveTime(Format("{} {}", left, seconds));
    });
    _reviveTimer.onEnd.Add(*this, [this] { FailLevel(); });
    _playerReviveSystem->onRevived.Add(*this, [this](IReviveble&) {
        Tally.LastWreck.reset();
        ShockInRadiusSystem::Do(_player->Position(), 10, 5, {ActorType::Enemy, ActorType::Boss, ActorType::Minion});
        _reviveTimer.Stop();
        _hud->HideRevive();
        GameFuncs::Instance().DoActionAfterTime(3, [protection = _player->Protect()] {});
    });
    _playerReviveSystem->Run();
}
