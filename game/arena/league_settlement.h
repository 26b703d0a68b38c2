#pragma once

#include "game/arena/league_ended.h"

/// Settles a finished league once the player is in the lobby: shows their rank, the boxes they won and the next league. The first
/// window's button gives them all rewards; the rest is only presentation.
class LeagueSettlement : public Component {
public:
    /// Whether one of its windows is waiting for the player.
    bool IsAsking() const { return _leagueEnded->IsShowed() || _nextLeagueTransition->IsShowed(); }

    FIELDS_OF(Component, _leagueEnded, _nextLeagueTransition)

protected:
    void OnCreated() override;
    void OnFirstFrame() override { CheckLeagueCanTakeRewards(); }

private:
    void CheckLeagueCanTakeRewards();
    void Take(const LeagueEnded::Model& model);
    Routine ShowTransition();

    Ref<LeagueEnded> _leagueEnded;
    Ref<NextLeagueTransitionUI> _nextLeagueTransition;
};
