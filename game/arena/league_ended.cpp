#include "game/arena/league_ended.h"

#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "game/foundation/localization.h"
#include "game/ui/league_badge.h"

COMPONENT(LeagueEnded)
COMPONENT(NextLeagueTransitionUI)

namespace {
void ShowLeague(Box& badge, Text& name, int leagueId) {
    LeagueBadge::Show(badge, leagueId);
    if (const auto* league = LeaguesConfig::Instance().TryGetById(leagueId)) name.SetText(Localizator::ByKey(league->caption));
}
}

const LeaguesConfig::Data::RewardList& LeagueEnded::Model::GetRewards() const {
    static const LeaguesConfig::Data::RewardList none;
    const auto* league = LeaguesConfig::Instance().TryGetById(leagueId);
    return league ? league->GetRewardsByPosition(Postion) : none;
}
void LeagueEnded::OnCreated() {
    _btnTakeReward->onClick.Add(*this, [this] { onClickTakeReward(_model); });
}
void LeagueEnded::UpdateVisual() {
    ShowLeague(*_imgLeague, *_txtLeague, _model.leagueId);
    _txtPosition->SetText(std::to_string(_model.Postion));
    _rewardsVisualizer.UpdateVisual(_model.GetRewards());
    Sound::PlayOnce("event:/UI/reward");
}

LeaguesConfig::Data::RewardList NextLeagueTransitionUI::Model::GetRewards() const {
    const auto* league = IsTransition() ? LeaguesConfig::Instance().TryGetById(leagueId) : nullptr;
    return league ? league->rewardForWinLeague : LeaguesConfig::Data::RewardList();
}
void NextLeagueTransitionUI::OnCreated() {
    _btnTakeReward->onClick.Add(*this, [this] { onClickTakeReward(); });
    _btnGo->onClick.Add(*this, [this] { onClickGo(); });
}
void NextLeagueTransitionUI::UpdateVisual() {
    const bool isUp = _model.IsTransition();
    _pnlStayed->SwitchTo(!isUp);
    _pnlTransition->SwitchTo(isUp);
    _animator->SetBool("is_ADVANCED", isUp);
    ShowLeague(*_imgLeague, *_txtLeague, _model.leagueId);
    ShowLeague(*_imgLeagueNext, *_txtLeagueNext, _model.nextLeagueId);
    _rewardsVisualizer.UpdateVisual(_model.GetRewards());
    if (isUp) Sound::PlayOnce("event:/UI/rank_up");
}
