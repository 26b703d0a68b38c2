#pragma once

#include "engine/core/date_time.h"
#include "game/contracts/game_states.h"
#include "game/ui/user_views.h"

/// A slot in the search for opponents: empty or filled.
class ItemSearchPlayer : public Component {
public:
    void SetDeffName(int index); ///< sets the name shown while the slot is empty
    /// Fills the slot and reveals it.
    void SetActor(const IUserData& data, bool isPlayer);
    /// Fills the slot, without revealing it yet.
    void SetActorNotAnimate(const IUserData& data, bool isPlayer);
    void SetActorOnlyAnimate() { Show(true); }
    void Disconect() { Show(false); }

    bool IsRevealed() const { return _isRevealed; }
    bool IsPlayer() const { return _isPlayer; }
    int Id() const { return _id; }

    FIELDS_OF(Component, _animChnager, _avatar, _txtName, _txtNameDeff)

private:
    void Show(bool isThere);
    Routine PopUp();

    Ref<Animator> _animChnager;
    Ref<UserAvatar> _avatar;
    Ref<Text> _txtName, _txtNameDeff;
    bool _isRevealed = false, _isPlayer = false;
    int _id = -1;
};

/// Finds three opponents one after another, spends a ticket and opens the match. Until then the player can leave.
class ControllerSearchPlayer : public AbstractModal {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::SearchOpponent; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts(); }
    void Show() override;
    /// Also cancels the search.
    void Hide() override;

    FIELDS_OF(AbstractModal, _txtTimer, _listItems)

protected:
    void OnEnabled() override {
        AbstractModal::OnEnabled();
        Start(RunClock());
    }

private:
    static constexpr float MinDelay = 1, MaxDelay = 1.5f; // range of the pause between two opponents, in seconds

    Routine Search();
    /// Replaces an opponent who was already found.
    Routine Replace();
    void LoadArena();
    static void SpendTicket();
    Routine RunClock();
    void UpdateTimeDuration();
    static void ShowLobby(bool shown);

    Ref<Text> _txtTimer;
    std::vector<Ref<ItemSearchPlayer>> _listItems; ///< four: the player and three opponents
    DateTime _dateTimeStart;
    bool _isSearching = false;
    RoutineHandle _search, _replacing;
};
