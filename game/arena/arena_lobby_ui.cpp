#include "game/arena/arena_lobby_ui.h"

#include "engine/ui/text_widget.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/users.h"
#include "game/contracts/items.h"
#include "game/data/progress/cars.h"
#include "game/foundation/time_left.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"

COMPONENT(ItemTicketUI)
COMPONENT(ArenaLobbyFunctionalUI)
COMPONENT(ArenaLobbyUI)

// Tickets and the start button

void ArenaLobbyFunctionalUI::OnCreated() {
    _btnStart->onClick().Add(*this, [this] { BtnStart_onClick(); });
}

void ArenaLobbyFunctionalUI::UpdateVisual() {
    const auto& tickets = Progress::arena().tickets;
    _tickets.DestroyAll();
    for (int i = 0; i < std::max(tickets.MAX, tickets.count); ++i) _tickets.CreateNewItem().SwitchTo(i < tickets.count);
    _btnStart->StateManager().SwitchState(tickets.IsExist() ? ButtonStateManager::States::Normal : ButtonStateManager::States::UnActive);
    _pnlTime->SwitchTo(!tickets.IsFull());
    UpdateTime();
}
Routine ArenaLobbyFunctionalUI::RunClock() {
    for (;;) {
        co_await Frames(50);
        UpdateTime();
    }
}
void ArenaLobbyFunctionalUI::UpdateTime() { _txtToNextTicket->SetText(GetStrTimeLeft(Progress::arena().tickets.dateTimeToNext - Game::timeNow())); }

void ArenaLobbyFunctionalUI::BtnStart_onClick() {
    const auto car = Progress::cars().GetCurrentCar();
    const bool hasBomb = car && car->IsEquipped(EquipmentType::Bomb);
    if (hasBomb || !panelNoBombsEquiped) onClickStart();
    else panelNoBombsEquiped->Show();
}

// The lobby's screens

namespace {
/// Shows the name dialog once nothing covers the lobby, so that it never interrupts a search for opponents.
Routine AskForName(Ref<PlayerSettingsModal> modal) {
    co_await Seconds(0.5f);
    co_await Until([] { return Game::CurrentState() == Game::GameState::ArenaLobby && !Screens::IsSceneCovered(); });
    modal->Show();
}
}

void ArenaLobbyUI::OnFirstFrame() {
    UserPanel& user = _topPanelUI->UserPanel();
    user.SetModel(GameBase::usersRepository().GetCurrent());
    user.UpdateVisual();
    user.onClick.Add(*this, [this] { _playerSettingsModal->Show(); });
    user.Show();
    _arenaLobbyFunctional->UpdateVisual();
    for (const auto& modal : {_playerSettingsModal, _playerFirstNameModal}) modal->onChanged.Add(*this, [this] { UpdateVisual(); });
    ShowNoBombsPanel();
    _noInternetPanel->onClickLeave.Add(*this, [] { Game::LoadScene(Game::Scenes::Map); });
    _noInternetPanel->onShowing.Add(*this, [this] { _searchOpponentModal->Hide(); });
    LeaguesManager::onEndedLeague.Add(*this, [this] { CloseWindows(); }); // makes room for the league's rewards, which come first
    if (firstEnter) Start(AskForName(_playerFirstNameModal));
}

void ArenaLobbyUI::ShowNoBombsPanel() {
    auto* noBombs = PanelNoBombsEquiped::Spawn(&GetTransform());
    if (!noBombs) return;
    noBombs->Init([this] { _arenaLobbyFunctional->onClickStart(); });
    _arenaLobbyFunctional->panelNoBombsEquiped = noBombs;
}

void ArenaLobbyUI::CloseWindows() {
    for (IPanel* window : std::initializer_list<IPanel*>{_searchOpponentModal.Get(), _pane_BuyTickets.Get(), _playerSettingsModal.Get(),
                                                         _arenaLobbyFunctional->panelNoBombsEquiped.Get()})
        if (window) window->Hide(); // hides invisible windows, too: that cancels a search for opponents whose window hasn't opened yet
}

void ArenaLobbyUI::UpdateVisual() {
    _topPanelUI->UserPanel().UpdateVisual();
    _leagueBriefing->UpdateVisualByUserId(GameBase::usersRepository().GetCurrent()->Id());
}
