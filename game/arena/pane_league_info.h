#pragma once

#include "game/arena/rewards_visualizer.h"
#include "game/contracts/game_states.h"
#include "game/ui/panel.h"

/// One league in the list of all leagues.
class LeagueInfoItem : public Component {
public:
    void SetLeagueInfo(int leagueId, bool isComplete, bool isCurrent);
    FIELDS_OF(Component, _animItem, _imgLeague, _txtLeague, _rewardOthers)

private:
    Ref<Animator> _animItem;
    Ref<Box> _imgLeague;
    Ref<Text> _txtLeague;
    RewardsVisualizer _rewardOthers;
};

/// All leagues, with the reward for winning each.
class PaneLeagueInfo : public AbstractModal {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::LeagueInfo; }
    void Show() override;
    FIELDS_OF(AbstractModal, leagueInfoItems, Rule)

private:
    IerarchyItems<LeagueInfoItem> leagueInfoItems;
    Ref<SceneObject> Rule;
};
