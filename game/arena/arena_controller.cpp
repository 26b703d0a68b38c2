#include "game/arena/arena_controller.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/marks.h"
#include "engine/render/shape_file.h"
#include "engine/scene/frame.h"
#include "game/actors/name_plates.h"
#include "game/actors/revive_system.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/no_internet_arena_view.h"
#include "game/arena/player_data_generator.h"
#include "game/arena/player_loot.h"
#include "game/arena/users.h"
#include "game/contracts/arena.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/equipment.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/transaction.h"
#include "game/foundation/time_left.h"
#include "game/hud/hud_pvp.h"
#include "game/hud/hud_results_arena.h"
#include "game/level/arrow_to_target.h"
#include "game/level/camera_controller.h"
#include "game/level/factories.h"
#include "game/level/spawn_points.h"
#include "game/services/ads_banners.h"
#include "game/services/network_manager.h"
#include "game/shell/game.h"

COMPONENT(ArenaController)

namespace {
constexpr int LastSeconds = 30, EndingSeconds = 10;

/// Returns the color of the car's paint: that of its largest shape.
Vec3 PaintOf(const ICarData& car) {
    const std::string& picture = CarsData::Instance().GetCarData(car.CarId())->Ico; // such as "model:beetle"
    const auto shapes = ShapeFile::Read(picture.substr(picture.find(':') + 1)).Shapes();
    const auto largest = std::ranges::max_element(shapes, {}, [](const Shape& shape) { return shape.size.x * shape.size.y * shape.size.z; });
    return largest == shapes.end() ? Vec3() : Vec3{largest->color.r, largest->color.g, largest->color.b};
}
/// Picks an opponent's car at random, avoiding ones that look like the player's. That's fair: a league's cars are equally strong.
PlayerCarData DrawOpponent(const LeaguesConfig::Data& league, const std::optional<Vec3>& playersPaint) {
    constexpr float Alike = 0.32f;
    constexpr int Patience = 10; // attempts to find a different car; the league may have no other
    PlayerCarData made = ArenaPlayerDataGenerator::Generate(league);
    for (int i = 0; playersPaint && i < Patience && Distance(PaintOf(*made.CarData), *playersPaint) < Alike; ++i)
        made = ArenaPlayerDataGenerator::Generate(league);
    return made;
}
}

float ArenaController::DELAY_END_GAME() const { return GameConstants::Instance().delayEndGame; }

void ArenaController::OnCreated() {
    auto teams = EnumValues<Teams>();
    std::vector<Teams> free(teams.begin(), teams.end());
    std::erase(free, Teams::Undefined);
    MY_TEAM = free[size_t(Random::Range(0, int(free.size())))];
    std::erase(free, MY_TEAM);
    AbstractLevelController::OnCreated();
    Fight::onKill().Add(*this, [this](const Fight::Kill& kill) { CountKill(kill); });
    _timerToEndGame.onTick.Add(*this, [this](int left) { Tick(left); });
    _timerToEndGame.onEnd.Add(*this, [this] { OnTimeUp(); });
    Game::onSceneLoad().Add(*this, [this] { _timerToEndGame.Stop(); }); // stops the timer when the player leaves the match
    _leagueData = LeaguesConfig::Instance().TryGetById(Progress::arena().currentLeagueId);

    if (const auto car = Progress::cars().GetCurrentCar())
        _gamePlayPlayesModels.push_back(std::make_shared<Model>(MY_TEAM, GameBase::usersRepository().GetCurrent(),
                                                                std::make_shared<ProgressPlayerModel>(MY_TEAM, *car, Progress::equipments()), true));
    std::optional<Vec3> playersPaint;
    if (!_gamePlayPlayesModels.empty()) playersPaint = PaintOf(_gamePlayPlayesModels.front()->PlayerModel->CarData());
    auto& users = Game::Instance().GetUsersForArena();
    if (users.empty()) Game::Instance().ResetUsersForArena(); // the player didn't search for opponents before this match, so draw some now
    for (size_t i = 0; _leagueData && i < users.size() && i < free.size(); ++i) {
        const PlayerCarData made = DrawOpponent(*_leagueData, playersPaint);
        auto player = std::make_shared<BasePlayerModel>(made.CarData, free[i]);
        player->SetSlots(made.EquipmentsSlots);
        _gamePlayPlayesModels.push_back(std::make_shared<Model>(free[i], users[i], player, false));
    }
}

std::vector<IBonus*> ArenaController::GetBonuses() const {
    std::vector<IBonus*> bonuses;
    for (const auto& bonus : _bonuses)
        if (bonus) bonuses.push_back(bonus.Get());
    return bonuses;
}
GamePlayPlayerModel* ArenaController::ModelOf(Teams team) const {
    const auto found = std::ranges::find(_gamePlayPlayesModels, team, [](const auto& model) { return model->Team; });
    return found == _gamePlayPlayesModels.end() ? nullptr : found->get();
}

Routine ArenaController::Begin() {
    while (!(_teamsSpawnPoints = Scenes::FindFirst<TeamsSpawnPoints>())) co_await NextFrame();
    for (auto* bonus : Scenes::FindAll<CollectibleObject>()) _bonuses.push_back(bonus);
    InitHUD();
    for (const auto& model : _gamePlayPlayesModels) { // creates one car per frame
        model->IsPlayer ? GenerateCurrentPlayer(*model) : GenerateOtherPlayer(*model);
        co_await NextFrame();
    }
    if (!_player) co_return;
    _doubleKill->Init(_hudFacade.Get());
    AliensFactory->Init({2, 201, nullptr, false}, _player.Get());
    CivilFactory->InitCivils(Scenes::FindAll<Car_Civil>());
    _musicDistToEnemy->PlayRandomMusic();
    _musicDistToEnemy->Init(_player);
    Input::SetMultiTouch(true);
    ControllerADSBanners::Instance().SomeSetBidstakOrGadsme();
    for (const auto& model : _gamePlayPlayesModels) model->onAddedKills.Add(*this, [this](int) { _hudFacade->PVP().SetLeader(GetWinTeam()); });
    _hudFacade->Init(*_player, [this] { StartLevel(); });
}

void ArenaController::InitHUD() {
    _hudFacade = Scenes::FindFirst<HUD_Facade>(Scenes::Which::All);
    _hudFacade->TurnOnCanvas();
    _hudFacade->HideAllMissions();
    HUD_PVP& bars = _hudFacade->PVP();
    bars.Show();
    bars.MyTeams = MY_TEAM;
    bars.SetModel({_gamePlayPlayesModels});
    bars.UpdateVisual();
    if (SceneObject* view = Templates::Make("NoInternetUI", &_hudFacade->GetTransform())) _noInternetPanel = view->Get<NoInternetArenaView>();
}

// The cars of the match

Car_Player* ArenaController::GenerateCar(Model& model) {
    Car_Player* car = PlayersFactory->Create(model.PlayerModel->CarData(), model.Team);
    if (!car) return nullptr;
    const auto points = _teamsSpawnPoints->PointsOf(model.Team);
    if (!points.empty() && points.front().point) car->GetTransform().SetPose(points.front().point->GetTransform().GetPose());
    model.Player = car;
    car->IsThisPlayer = model.IsPlayer;
    if (model.IsPlayer && _leagueData) car->damageFactor = LeaguesManager::DamageMultiply().Current();
    car->onDeathPVP.Add(*this, [&model](IActor&) { model.DeathTimer(REVIVE_DELAY); });
    return car;
}
void ArenaController::Enter(Model& model, Car_Player& car) {
    car.Init();
    car.ReInitEquipments(*model.PlayerModel);
    car.ActiveAllEquipments();
    car.isCanTakeDmg = true;
    car.SetCanGo(false);
    if (SceneObject* light = car.Object().Find("Mark"))
        light->Get<GroundMark>()->color = Color::Hex(model.IsPlayer ? 0x29D14B : 0xFF5A4A, 0.5f); // same color as the driver's name
    Start(ShowName(&car, model.userData->Name(), model.IsPlayer));
    const auto points = _teamsSpawnPoints->PointsOf(model.Team);
    _revives.push_back(std::make_unique<AutoReviveSystem>(
        car, 999, points.empty() ? Ref<IReadOnlyTransform>(&car) : Ref<IReadOnlyTransform>(points.front().point), REVIVE_DELAY));
    _revives.back()->onRevived.Add(*this,
                                   [&car](IReviveble&) { car.AddBomb(LeaguesConfig::Instance().CountBombAfterRespawn - car.CurrentBombCount()); });
    _revives.back()->Run();
}
Routine ArenaController::ShowName(Ref<Car_Player> car, std::string name, bool isPlayer) {
    co_await Frames(10);
    if (!car) co_return;
    if (auto* plate = car->Object().GetInChildren<ActorHPBarArena>()) plate->Show(name, isPlayer);
}

void ArenaController::GenerateCurrentPlayer(Model& model) {
    Car_Player* car = GenerateCar(model);
    if (!car) return;
    _player = car;
    car->SetSoundListener(*_studioListener);
    Connect(*car, *_hudFacade, false);
    Enter(model, *car);
    _cameraControllerSystem->SetTrackObject(*car);
}

void ArenaController::GenerateOtherPlayer(Model& model) {
    Car_Player* car = GenerateCar(model);
    if (!car) return;
    car->SetOpponent();
    const auto& minds = _leagueData->availablesAI_Ids;
    if (!minds.empty())
        if (auto mind = CarBehaviourTree::MakeRunner(minds[size_t(Random::Range(0, int(minds.size())))], {{car}, nullptr}))
            _runners.push_back(std::move(mind));
    Enter(model, *car);
}

void ArenaController::CountKill(const Fight::Kill& kill) {
    const auto& weapon = kill.hit.weapon;
    Model* killer = weapon.owner ? ModelOf(weapon.owner->Team()) : nullptr;
    if (!killer) return;
    killer->AddKills(1);
    if (killer->IsPlayer) _doubleKill->EnemyDeath();
    const Model* wrecked = ModelOf(kill.victim.Team());
    if (!wrecked) return;
    using Who = HUD_Arena_Journal_Item::VariableKillerAndKilled;
    _hudFacade->PVP().hudArenaJournal->AddNewItem(killer->userData->Name(), wrecked->userData->Name(),
                                                  killer->IsPlayer    ? Who::PlayerEnemy
                                                  : wrecked->IsPlayer ? Who::EnemyPlayer
                                                                      : Who::EnemyEnemy,
                                                  weapon.type);
}

// Playing the match

void ArenaController::StartLevel() {
    onStartLevel();
    _autoCheckerInternetConnection = &AutoCheckerInternetConnection::Run(2000, [self = Ref<ArenaController>(this)](ConnectionStates state) {
        if (!self || !self->_noInternetPanel || !self->_autoCheckerInternetConnection->IsRunned()) return; // a check may finish after the match
        NoInternetArenaView& panel = *self->_noInternetPanel;
        if (state == ConnectionStates::NotAvailable && !panel.IsShowed()) panel.Show();
        if (state == ConnectionStates::Available && panel.IsShowed()) panel.Hide();
    });
    _timerToEndGame.Run(DELAY_END_GAME());
    _hudFacade->StartLevel();
    for (const auto& model : _gamePlayPlayesModels)
        if (model->Player) model->Player->SetCanGo(true);
    BeginPlay();
    Log::Info("@#$%^&*=======>>>>> Current Coefficient For Arena ===>> {}", _player ? _player->damageFactor : 1);
}
void ArenaController::OnStep() {
    if (!Fight::IsGamePlay()) return;
    for (size_t i = 0; i < _runners.size() && i <= _indexNextStartForOptimizeCallAI; ++i) _runners[i]->Update();
    ++_indexNextStartForOptimizeCallAI;
}

void ArenaController::Tick(int millisecondsLeft) {
    const int seconds = std::max(0, millisecondsLeft / 1000);
    _hudFacade->PVP().SetTimeLeft(StrMinutes(seconds));
    if (seconds == LastSeconds) {
        _hudFacade->PVP().SetLastSeconds();
        _hudFacade->Hud().Shauts->ShowLastSeconds();
    }
    if (seconds <= EndingSeconds) _hudFacade->PVP().SetEndingAnim();
}

// End of the match

Teams ArenaController::GetWinTeam() const {
    const auto best = std::ranges::max_element(_gamePlayPlayesModels, {}, [](const auto& model) { return model->Kills; });
    return best == _gamePlayPlayesModels.end() ? MY_TEAM : (*best)->Team; // on a tie the first wins, and the player is first
}

void ArenaController::OnTimeUp() {
    if (_autoCheckerInternetConnection && _autoCheckerInternetConnection->Current() == ConnectionStates::NotAvailable) {
        EndGame();
        _hudFacade->OnClickFuncButton(HUD_Results::FuncEvents::GoToMap);
        return;
    }
    _hudFacade->Hud().Shauts->ShowTimeUp();
    const Transaction transaction; // saves the result when this function ends, even if something below throws
    const int kills = ModelOf(MY_TEAM)->Kills;
    Progress::user().kills += kills;
    Progress::user().allKills += kills;
    GetWinTeam() == MY_TEAM ? Win() : Loose();
}

void ArenaController::Win() {
    ArenaMatch::onWin()();
    ++Progress::user().wins;
    ServiceHooks::Get().onWeeklyAction(Contracts::WeeklyMissions_Manager::Type::WinStages, 1);
    if (_gamePlayPlayesModels.size() > 1 && _leagueData) {
        using Loot = PlayerLootController::Model;
        Loot loot{_gamePlayPlayesModels.front(), _gamePlayPlayesModels[size_t(Random::Range(1, int(_gamePlayPlayesModels.size())))], {}, 0};
        for (const auto& slot : IPlayerModel::FilterByUnlockType(loot.LooserCarId->PlayerModel->EquipmentsSlots(), GadgetUnlockType::ByStars))
            if (loot.Rewards.size() < 2) loot.Rewards.push_back({SerializedEnum::GenerateBy(slot->EquipmentData.type), slot->EquipmentData.id, 1});
        while (loot.Rewards.size() < 3) {
            const auto& [kind, range] = _leagueData->defaultRewardsForLoot;
            loot.Rewards.push_back({kind, range.id, Random::Range(range.minCount, range.maxCount + 1)});
        }
        loot.WinRewardIndex = Random::Range(0, 3);
        Rewards::Give(loot.Won(), Rewards::Source::Bonus); // given even if no box gets opened
        PlayerLootController::SetModel(std::move(loot));
    }
    EndGame();
    _hudFacade->ResultArena(true, GenerateArenaModel());
}
void ArenaController::Loose() {
    ArenaMatch::onLoose()();
    ++Progress::user().looses;
    EndGame();
    _hudFacade->ResultArena(false, GenerateArenaModel());
}
void ArenaController::EndGame() {
    EndFight();
    for (const auto& revive : _revives) revive->Stop(); // a respawn would take a car off the winners' stand
    _timerToEndGame.Stop();
    if (_autoCheckerInternetConnection) _autoCheckerInternetConnection->SetRunned(false);
}

HUD_Results::ArenaModel ArenaController::GenerateArenaModel() const {
    HUD_Results::ArenaModel result;
    for (const auto& model : _gamePlayPlayesModels)
        result.Players.push_back({model->userData, model->Face(), model->Kills, model->IsPlayer, model->Player});
    return result;
}
