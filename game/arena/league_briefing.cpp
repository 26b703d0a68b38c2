#include "game/arena/league_briefing.h"

#include "engine/core/log.h"
#include "game/arena/users.h"
#include "game/foundation/localization.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/ui/league_badge.h"

COMPONENT(ItemLeagueUserUI)
COMPONENT(LeagueBriefingUI)

void ItemLeagueUserUI::UpdateVisual() {
    const IUserData& user = *_model->userData;
    _txtPosition->SetText(std::to_string(_model->GetPosition()));
    _txtName->SetText(user.Name());
    _txtKills->SetText(std::to_string(user.Kills()));
    _avatar->Show(user);
    _row->fill = _model->GetColorDataByPosition(_model->GetPosition()).body;
}

void LeagueBriefingUI::OnCreated() {
    if (_leagueInfoBtn)
        _leagueInfoBtn->onClick.Add(*this, [this] {
            if (actLeagueInfo) actLeagueInfo();
        });
}
void LeagueBriefingUI::OnStep() {
    if (++_steps % 50 == 0) UpdateTimeLeft();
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
    _model.users = UsersUtility::SortByKillsButPlayerUpper(_model.users, [](const auto& row) -> const IUserData& { return *row->userData; });
    _items.DestroyAll();
    for (const auto& user : _model.users) {
        ItemLeagueUserUI& row = _items.CreateNewItem();
        row.SetModel(user);
        row.UpdateVisual();
    }
    _canVisulizeUserUpdate = true;
}
void LeagueBriefingUI::UpdateVisual(const IUserData&) {
    if (_canVisulizeUserUpdate) UpdateVisual();
}
void LeagueBriefingUI::UpdateVisualByUserId(int) { UpdateVisual(); }

void LeagueBriefingUI::UpdateTimeLeft() {
    const auto league = Progress::arena().CurrentLeague();
    _leagueTimeLeft->SetText(league && league->isStartedLeague ? GameFuncs::GetStrTimeLeft(Game::timeNow(), league->dateTimeEndLeague)
                                                               : Localizator::ByKey("ENDED"));
}

ItemLeagueUserUI::ColorData LeagueBriefingUI::GetColorDataByPosition(int place) const {
    return {Color::Hex(place % 2 ? 0x184D58 : 0x14424C), Color::Hex(0xFFF0D2), Color::Hex(0xFFF0D2)};
}
int LeagueBriefingUI::GetPosition(const IUserData& user) const {
    const auto found = std::ranges::find(_model.users, user.Id(), [](const auto& row) { return row->userData->Id(); });
    return found == _model.users.end() ? -1 : int(found - _model.users.begin()) + 1;
}
