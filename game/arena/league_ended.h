#pragma once

#include "game/arena/rewards_visualizer.h"
#include "game/ui/panel.h"

/// The player's final rank in a league, and the reward for it.
class LeagueEnded : public AnimPanel {
public:
    struct Model {
        const LeaguesConfig::Data::RewardList& GetRewards() const;

        int leagueId = 0;
        int Postion = 0; ///< rank, from 1
    };
    Event<const Model&> onClickTakeReward;

    void SetModel(Model model) { _model = model; }
    void UpdateVisual();

    FIELDS_OF(AnimPanel, _imgLeague, _txtLeague, _txtPosition, _rewardsVisualizer, _btnTakeReward)

protected:
    void OnCreated() override;

private:
    Ref<Box> _imgLeague;
    Ref<Text> _txtLeague, _txtPosition;
    RewardsVisualizer _rewardsVisualizer;
    Ref<Button> _btnTakeReward;
    Model _model;
};

/// Shows which league comes next: a higher one, with a reward, or the same one again.
class NextLeagueTransitionUI : public AnimPanel {
public:
    struct Model {
        bool IsTransition() const { return leagueId != nextLeagueId; }
        /// Returns the reward for moving up; empty if the player stays.
        LeaguesConfig::Data::RewardList GetRewards() const;

        int leagueId = 0, nextLeagueId = 0;
    };
    Event<> onClickTakeReward, onClickGo;

    void SetModel(Model model) { _model = model; }
    void UpdateVisual();

    FIELDS_OF(AnimPanel, _imgLeague, _txtLeague, _imgLeagueNext, _txtLeagueNext, _rewardsVisualizer, _pnlStayed, _pnlTransition, _btnTakeReward,
              _btnGo)

protected:
    void OnCreated() override;

private:
    Ref<Box> _imgLeague, _imgLeagueNext;
    Ref<Text> _txtLeague, _txtLeagueNext;
    RewardsVisualizer _rewardsVisualizer;
    Ref<AbstractPanel> _pnlStayed, _pnlTransition;
    Ref<Button> _btnTakeReward, _btnGo;
    Model _model;
};
