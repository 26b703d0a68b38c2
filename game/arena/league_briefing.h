#pragma once

#include "game/arena/league_table.h"
#include "game/arena/pane_league_info.h"

/// The next league, and the reward for reaching it.
class LeagueBrieffingWinners : public Panel {
public:
    /// Shows the panel only if there is a higher league.
    void UpdateVisual(const LeaguesConfig::Data& league);
    FIELDS_OF(Panel, _imgNextLeague, _rewards)

private:
    Ref<Box> _imgNextLeague;
    RewardsVisualizer _rewards;
};

/// The current league: its name, the time left and the ranking.
class LeagueBriefingUI : public AnimPanel {
public:
    struct Model {
        int leagueId = 0;
        LeagueUsersVisualizerUI::Users users;
    };

    void SetModel(Model model) { _model = std::move(model); }
    void UpdateVisual();
    /// Call when that user's kills have changed.
    void UpdateVisual(const IUserData& user);
    /// Call when that user's name or avatar has changed.
    void UpdateVisualByUserId(int userId) { _leagueUsersVisualizerUI->UpdateVisualByUserId(userId); }

    FIELDS_OF(AnimPanel, _leagueInfoBtn, _leagueIco, _leagueName, _leagueTimeLeft, _leagueUsersVisualizerUI, _leagueBrieffingWinners, _paneLeagueInfo)

protected:
    void OnCreated() override;
    void OnEnabled() override { Start(RunClock()); }

private:
    Routine RunClock();
    void UpdateTimeLeft();

    Ref<Button> _leagueInfoBtn;
    Ref<Box> _leagueIco;
    Ref<Text> _leagueName, _leagueTimeLeft;
    Ref<LeagueUsersVisualizerUI> _leagueUsersVisualizerUI;
    Ref<LeagueBrieffingWinners> _leagueBrieffingWinners;
    Ref<PaneLeagueInfo> _paneLeagueInfo;
    Model _model;
    bool _canVisulizeUserUpdate = false; ///< the league shown is still running
};
