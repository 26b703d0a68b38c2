#include "game/arena/league_briefing.h"

#include "engine/core/log.h"
#include "engine/ui/text_widget.h"
#include "game/arena/leagues_manager.h"
#include "game/data/progress/arena.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/ui/league_badge.h"

COMPONENT(LeagueBrieffingWinners)
COMPONENT(LeagueBriefingUI)

void LeagueBrieffingWinners::UpdateVisual(const LeaguesConfig::Data& league) {
    const bool hasNext = LeaguesConfig::Instance().TryGetById(league.id + 1) != nullptr;
    SwitchTo(hasNext);
    if (!hasNext) return;
    LeagueBadge::Show(*_imgNextLeague, league.id + 1);
    _rewards.UpdateVisual(league.rewardForWinLeague);
}

void LeagueBriefingUI::OnCreated() {
    _leagueInfoBtn->onClick.Add(*this, [this] { _paneLeagueInfo->Show(); });
    LeaguesManager::onEndedLeague.Add(*this, [this] {
        _canVisulizeUserUpdate = false;
        _leagueUsersVisualizerUI->EndLeague();
        _paneLeagueInfo->Hide();
    });
}

void LeagueBriefingUI::UpdateVisual() {
    const auto* league = LeaguesConfig::Instance().TryGetById(_model.leagueId);
    if (!league) {
        Log::Error("Undefined leagueId: {}", _model.leagueId);
        return;
    }
    LeagueBadge::Show(*_leagueIco, league->id);
    _leagueName->SetText(Localizator::ByKey(league->caption));
    UpdateTimeLeft();
    _leagueUsersVisualizerUI->SetModel(*league, _model.users);
    _leagueUsersVisualizerUI->UpdateVisual();
    _leagueBrieffingWinners->UpdateVisual(*league);
    const auto running = Progress::arena().CurrentLeague();
    _canVisulizeUserUpdate = running && running->isStartedLeague;
}
void LeagueBriefingUI::UpdateVisual(const IUserData& user) {
    if (_canVisulizeUserUpdate) _leagueUsersVisualizerUI->AddUserToStack(user);
}

Routine LeagueBriefingUI::RunClock() {
    for (;;) {
        co_await Seconds(1);
        UpdateTimeLeft();
    }
}
void LeagueBriefingUI::UpdateTimeLeft() {
    const auto league = Progress::arena().CurrentLeague();
    _leagueTimeLeft->SetText(league && league->isStartedLeague ? GetStrTimeLeft(league->dateTimeEndLeague - Game::timeNow())
                                                               : Localizator::ByKey("ENDED"));
}
