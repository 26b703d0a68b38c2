#include "game/arena/arena_lobby_controller.h"

#include "game/arena/auto_simulate_kills_handler.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/tickets_handler.h"
#include "game/arena/users.h"
#include "game/contracts/items.h"
#include "game/contracts/rewards.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/garage/garage_controller.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"

COMPONENT(ArenaLobbyController)

namespace {
Ref<ArenaLobbyController> theLobby;
}

ArenaLobbyController* ArenaLobbyController::Instance() { return theLobby.Get(); }

void ArenaLobbyController::OnCreated() {
    theLobby = this;
    LoadScenesLogger::Log(Game::Scenes::ArenaLobby);
    Game::currentGameScene = Game::Scenes::ArenaLobby;
    _ui->ArenaLobbyFunctional().onClickStart.Add(*this, [this] { OnClickStart(); });
    AutoSimulateKillsHandler::CatchUp();
    TicketsHandler::onAddTicket.Add(*this, [this](int) { _ui->ArenaLobbyFunctional().UpdateVisual(); });
    LeaguesManager::onStartedNewLeague.Add(*this, [this](int) { UpdateLeagueBrieffing(); });
    AutoSimulateKillsHandler::onAddedKills.Add(*this, [this](IUserData& user) { _ui->LeagueBriefing().UpdateVisual(user); });
    AutoCheckerInternetConnection::Run(2000, [self = Ref<ArenaLobbyController>(this)](ConnectionStates state) {
        if (self) self->OnConnection(state);
    });
    _ui->firstEnter = !std::exchange(Progress::arena().isAlreadyOpenArena, true); // `isAlreadyOpenArena` also lets the leagues start
}

void ArenaLobbyController::OnFirstFrame() {
    Screens::Open(*this);
    Progress::levels().LastLoad_Pack = 2;
    Progress::levels().LastLoad_Level = 201;
    UpdateLeagueBrieffing();
    ShowCar();
    _ui->ArenaLobbyFunctional().Show();
    FollowUnboxing();
}

void ArenaLobbyController::UpdateLeagueBrieffing() {
    const auto league = Progress::arena().CurrentLeague();
    if (!league) return;
    LeagueBriefingUI& briefing = _ui->LeagueBriefing();
    briefing.SetModel({league->id, GameBase::usersRepository().GetUsersByLeagueId(league->id)});
    briefing.UpdateVisual();
    if (!_startUnboxing) briefing.Show();
}

void ArenaLobbyController::ShowCar() {
    const auto saved = Progress::cars().GetCurrentCar();
    Car_Player* car = Garage_CarPlatform::CarCreate(Progress::game().CurrentCarId, *_carPlaceHolder);
    if (!car || !saved) return;
    const ProgressPlayerModel model(Teams::Team_1, *saved, Progress::equipments());
    for (const auto type : EnumValues<EquipmentType>())
        if (type != EquipmentType::None) Garage_Controller::ReInitAllEquipmentsByType(*car, model, type);
}

void ArenaLobbyController::FollowUnboxing() {
    if (!RewardUnboxing()) return;
    const auto makeRoom = [this](bool isUnboxing) {
        _startUnboxing = isUnboxing;
        _ui->LeagueBriefing().SwitchTo(!isUnboxing);
        _ui->ArenaLobbyFunctional().SwitchTo(!isUnboxing);
    };
    RewardUnboxing()->OnShowUnboxing().Add(*this, [makeRoom] { makeRoom(true); });
    RewardUnboxing()->onHideUnboxing().Add(*this, [makeRoom] { makeRoom(false); });
}

void ArenaLobbyController::Back() {
    if (!_leagueEnd->IsAsking()) Game::LoadScene(Game::Scenes::Map);
}

void ArenaLobbyController::OnClickStart() {
    if (Progress::arena().tickets.IsExist()) _ui->SearchOpponentModal().Show();
    else _ui->Pane_BuyTickets().Show();
}

void ArenaLobbyController::OnConnection(ConnectionStates state) {
    NoInternetModal& panel = _ui->NoInternetPanel();
    if (state == ConnectionStates::NotAvailable && !panel.IsShowed()) panel.Show();
    if (state == ConnectionStates::Available && panel.IsShowed()) panel.Hide();
}
