#pragma once

#include "game/arena/league_ended.h"

/// Settles a league that is over, as soon as the player is in the lobby: his place and what it pays, the boxes that he won, and where
/// he goes on. All of it is his with the first press; the rest only shows it.
class LeagueSettlement : public Component {
public:
    /// One of its windows waits for an answer.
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
