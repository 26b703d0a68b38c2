#include "game/arena/pane_league_info.h"

#include "engine/ui/text_widget.h"
#include "game/data/progress/arena.h"
#include "game/foundation/localization.h"
#include "game/ui/league_badge.h"

COMPONENT(LeagueInfoItem)
COMPONENT(PaneLeagueInfo)

void LeagueInfoItem::SetLeagueInfo(int leagueId, bool isComplete, bool isCurrent) {
    const auto* league = LeaguesConfig::Instance().TryGetById(leagueId);
    if (!league) return;
    _animItem->SetBool("is_COMPLETED", isComplete);
    _animItem->SetBool("is_ACTIVE", isCurrent);
    LeagueBadge::Show(*_imgLeague, leagueId);
    _txtLeague->SetText(Localizator::ByKey(league->caption));
    _rewardOthers.UpdateVisual(league->rewardForWinLeague);
}

void PaneLeagueInfo::Show() {
    AbstractModal::Show();
    leagueInfoItems.DestroyAll();
    const int current = Progress::arena().currentLeagueId;
    Rule->SetActive(LeaguesConfig::Instance().TryGetById(current + 1) != nullptr); // the rule explains how to reach the next league
    for (const auto& league : LeaguesConfig::Instance().Datas())
        leagueInfoItems.CreateNewItem().SetLeagueInfo(league.id, league.id < current, league.id == current);
}
