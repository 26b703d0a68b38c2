#pragma once

#include "game/arena/arena_lobby_ui.h"
#include "game/arena/league_settlement.h"
#include "game/services/network_manager.h"

/// The arena's lobby: shows the player's car and the current league, and starts matches.
class ArenaLobbyController : public Component, public Screen {
public:
    /// Null outside the lobby.
    static ArenaLobbyController* Instance();

    ArenaLobbyUI& UI() const { return *_ui; }

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::ArenaLobby; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.button = TopBarParts::Button::Exit}; }
    void Back() override; ///< returns to the map, unless the player has yet to confirm the end of a league

    FIELDS_OF(Component, _carPlaceHolder, _ui, _leagueEnd)

protected:
    void OnCreated() override;
    void OnFirstFrame() override;

private:
    void UpdateLeagueBrieffing();
    void ShowCar();
    void FollowUnboxing();
    void OnClickStart();
    void OnConnection(ConnectionStates state);

    Ref<Transform> _carPlaceHolder;
    Ref<ArenaLobbyUI> _ui;
    Ref<LeagueSettlement> _leagueEnd;
    bool _startUnboxing = false; ///< rewards are being presented: the lobby's panels are hidden
};
