#pragma once

#include "game/arena/arena_lobby_ui.h"
#include "game/services/network_manager.h"
#include "game/shell/scene_observer.h"

/// The arena's lobby: the player's car before the stands, the league, and the way into a match.
class ArenaLobbyController : public Component, public IMainView {
public:
    /// Null outside the lobby.
    static ArenaLobbyController* Instance() { return dynamic_cast<ArenaLobbyController*>(ArenaLobbyView().Get()); }

    Event<> onStateLobby; ///< the lobby itself is what the player sees again
    ArenaLobbyUI& UI() const { return *_ui; }
    void OnMainView() override { onStateLobby(); }

    FIELDS_OF(Component, _carPlaceHolder, _ui)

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
    bool _startUnboxing = false; ///< rewards are presented, and the lobby makes room
    std::unique_ptr<ArenaLobby_Observer> _observer;
};
