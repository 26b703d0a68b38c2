#pragma once

#include "game/arena/buy_tickets.h"
#include "game/arena/league_briefing.h"
#include "game/arena/player_settings.h"
#include "game/arena/search_player.h"
#include "game/map/map_ui.h"
#include "game/map/no_internet_modal.h"

/// A slot for a ticket. Showing and hiding affect only the ticket.
class ItemTicketUI : public Panel {
public:
    SceneObject& PanelObject() override { return *_art; }
    FIELDS_OF(Panel, _art)

private:
    Ref<SceneObject> _art;
};

/// Shows the tickets and the time until the next one, and has the button that starts a match.
class ArenaLobbyFunctionalUI : public AnimPanel {
public:
    Event<> onClickStart; ///< raised when the player starts a match; if the car carries no bomb, only after they have confirmed
    Ref<PanelNoBombsEquiped> panelNoBombsEquiped;

    void UpdateVisual();

    FIELDS_OF(AnimPanel, _pnlTime, _txtToNextTicket, _btnStart, _tickets)

protected:
    void OnCreated() override;
    void OnEnabled() override { Start(RunClock()); }

private:
    Routine RunClock();
    void UpdateTime();
    void BtnStart_onClick();

    Ref<AbstractPanel> _pnlTime;
    Ref<Text> _txtToNextTicket;
    Ref<CustomButton> _btnStart;
    IerarchyItems<ItemTicketUI> _tickets;
};

/// All screens of the lobby.
class ArenaLobbyUI : public Component {
public:
    bool firstEnter = false; ///< the player's first visit: the lobby asks for their name

    LeagueBriefingUI& LeagueBriefing() const { return *_leagueBriefing; }
    ArenaLobbyFunctionalUI& ArenaLobbyFunctional() const { return *_arenaLobbyFunctional; }
    ControllerSearchPlayer& SearchOpponentModal() const { return *_searchOpponentModal; }
    ::Pane_BuyTickets& Pane_BuyTickets() const { return *_pane_BuyTickets; }
    NoInternetModal& NoInternetPanel() const { return *_noInternetPanel; }

    FIELDS_OF(Component, _leagueBriefing, _arenaLobbyFunctional, _topPanelUI, _searchOpponentModal, _pane_BuyTickets, _noInternetPanel,
              _playerSettingsModal, _playerFirstNameModal)

protected:
    void OnFirstFrame() override;

private:
    void ShowNoBombsPanel();
    void CloseWindows(); ///< closes the windows that the player has opened
    /// Call when the player's name or avatar has changed.
    void UpdateVisual();

    Ref<LeagueBriefingUI> _leagueBriefing;
    Ref<ArenaLobbyFunctionalUI> _arenaLobbyFunctional;
    Ref<UI_TopPane> _topPanelUI;
    Ref<ControllerSearchPlayer> _searchOpponentModal;
    Ref<::Pane_BuyTickets> _pane_BuyTickets;
    Ref<NoInternetModal> _noInternetPanel;
    Ref<PlayerSettingsModal> _playerSettingsModal, _playerFirstNameModal;
};
