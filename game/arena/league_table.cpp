#include "game/arena/league_table.h"

#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/arena/users.h"

#include <cmath>

COMPONENT(ItemLeagueUserUI)
COMPONENT(LeagueUsersVisualizerUI)

static const bool resets = Frame::AddCallback(Frame::Stage::Reset, LeagueUsersVisualizerUI::ClearCachedUsers);

namespace {
constexpr int Promoted = 5;
constexpr float Pitch = 80;   // units from one row to the next
constexpr int LongClimb = 15; // ranks; longer climbs are sped up to take the same time

int PlayerId() { return GameBase::usersRepository().GetCurrent()->Id(); }
}

// A row of the table

void ItemLeagueUserUI::UpdateVisual(const IUserData& user, int rank, const LeaguesConfig::Data& league) {
    _id = user.Id();
    const bool isPlayer = _id == PlayerId();
    const auto& first = _colorPositions;
    _imgBody->style = isPlayer ? "Bone" : "Tile";
    _pnlPrizes->alpha = isPlayer ? 1 : 0; // the icons are too pale for the player's bright row without this background
    _imgBody->fill = isPlayer || rank % 2 ? std::nullopt : std::optional(_colorEven);
    _txtPosition->color = isPlayer ? std::nullopt : std::optional(rank <= int(first.size()) ? first[size_t(rank - 1)] : _colorLater);
    _txtPosition->SetText(std::to_string(rank));
    _txtName->SetTypedText(user.Name());
    _txtKills->SetText(std::to_string(user.Kills()));
    _avatar->Show(user);
    _rewardsVisualizer.UpdateVisual(league.GetRewardsByPosition(rank));
}
void ItemLeagueUserUI::SetIsMove(bool isMove) {
    Get<Widget>()->lift = isMove; // drawn above the rows it passes
    _animator->SetBool("is_MOVE", isMove);
}

// The users as last shown

class LeagueUsersVisualizerUI::CachedUser : public IUserData {
public:
    explicit CachedUser(const IUserData& user)
        : _id(user.Id()), _kills(user.Kills()), _ico(user.Ico()), _icoFrame(user.IcoFrame()), _name(user.Name()) {}
    Event<int>& onAddedKills() override { return _never; }
    int Id() const override { return _id; }
    std::string Ico() const override { return _ico; }
    std::string IcoFrame() const override { return _icoFrame; }
    std::string Name() const override { return _name; }
    int Kills() const override { return _kills; }
    void AddKills(int) override {}

private:
    int _id, _kills;
    std::string _ico, _icoFrame, _name;
    Event<int> _never;
};

std::shared_ptr<LeagueUsersVisualizerUI::CachedUser>* LeagueUsersVisualizerUI::FindCached(int userId) {
    const auto found = std::ranges::find(_usersCached, userId, [](const auto& user) { return user->Id(); });
    return found == _usersCached.end() ? nullptr : &*found;
}

// The table

void LeagueUsersVisualizerUI::SetModel(const LeaguesConfig::Data& league, Users users) {
    _league = &league;
    _users = std::move(users);
}

void LeagueUsersVisualizerUI::UpdateVisual() {
    StopRoutines();
    _userNeedUpdateVisual.clear();
    std::shared_ptr<CachedUser> seen; // the player as last shown; null if the league has changed
    if (std::ranges::all_of(_users, [](const auto& user) { return FindCached(user->Id()) != nullptr; }))
        if (const auto* player = FindCached(PlayerId())) seen = *player;
    _usersCached.clear();
    for (const auto& user : _users) _usersCached.push_back(std::make_shared<CachedUser>(*user));
    if (auto* player = FindCached(PlayerId()); player && seen && seen->Name() == (*player)->Name() && seen->Kills() < (*player)->Kills()) {
        _userNeedUpdateVisual.push_back(*player);
        *player = seen;
    }
    Draw();
    _presentation = Start(Open());
}

void LeagueUsersVisualizerUI::Draw() {
    _items.DestroyAll();
    int rank = 0;
    for (const auto& user : UsersUtility::SortByKillsButPlayerUpper(_usersCached)) _items.CreateNewItem().UpdateVisual(*user, ++rank, *_league);
    _itmAccendLeague->Object().SetActive(LeaguesConfig::Instance().TryGetById(_league->id + 1) != nullptr);
    PlacePromotionLine();
}
void LeagueUsersVisualizerUI::PlacePromotionLine() { _itmAccendLeague->GetTransform().SetSiblingIndex(Promoted); }

Routine LeagueUsersVisualizerUI::Open() {
    co_await NextFrame(); // the rows are laid out by then
    ScrollTo(float(IndexOf(PlayerId())));
    co_await Frames(9);
    co_await Start(ShowStack());
}

void LeagueUsersVisualizerUI::AddUserToStack(const IUserData& user) {
    if (_usersCached.empty()) return;
    std::erase_if(_userNeedUpdateVisual, [&](const auto& waiting) { return waiting->Id() == user.Id(); });
    _userNeedUpdateVisual.push_back(std::make_shared<CachedUser>(user));
    if (!_presentation.IsRunning()) _presentation = Start(ShowStack());
}
void LeagueUsersVisualizerUI::UpdateVisualByUserId(int userId) {
    for (const auto& user : _users)
        if (user->Id() == userId) return AddUserToStack(*user);
}

void LeagueUsersVisualizerUI::EndLeague() {
    ClearCachedUsers();
    if (_league) UpdateVisual();
    ClearCachedUsers();
}

Routine LeagueUsersVisualizerUI::ShowStack() {
    while (!_userNeedUpdateVisual.empty()) {
        const auto user = _userNeedUpdateVisual.front();
        _userNeedUpdateVisual.erase(_userNeedUpdateVisual.begin());
        auto* cached = FindCached(user->Id());
        if (!cached) continue;
        *cached = user;
        auto ranking = UsersUtility::SortByKillsButPlayerUpper(_usersCached);
        const int from = IndexOf(user->Id()), to = int(std::ranges::find(ranking, user) - ranking.begin());
        Rows().at(size_t(from))->UpdateVisual(*user, to + 1, *_league);
        if (to < from) {
            co_await Start(Climb(from, to));
            co_await RealSeconds(0.4f);
        }
        // `Climb` moves only one user. Redraw the table if users with equal kills have changed ranks, too.
        if (!std::ranges::equal(Rows(), ranking, {}, &ItemLeagueUserUI::Id, &CachedUser::Id)) Draw();
    }
}

Routine LeagueUsersVisualizerUI::Climb(int from, int to) {
    // Put the rows into their new order immediately, then let each one slide from its old position to its new one.
    auto& rows = Rows();
    std::rotate(rows.begin() + to, rows.begin() + from, rows.begin() + from + 1);
    ItemLeagueUserUI& climber = *rows[size_t(to)];
    climber.GetTransform().SetSiblingIndex(to < Promoted ? to : to + 1); // skips the promotion line
    PlacePromotionLine();
    climber.SetIsMove(true);
    const float speed = _switchSpeed / Pitch * std::max(1.0f, float(from - to) / LongClimb);
    for (float at = float(from); at > float(to);) {
        const int next = int(std::ceil(at)) - 1; // rank of the user to overtake next
        at = IsItemOnScreen(next) ? std::max(float(next), at - speed * Time::RealDelta()) : float(next);
        climber.SetLift((HeightOf(float(to)) - HeightOf(at)) * Pitch);
        for (int i = to + 1; i <= from; ++i) {
            const float shown = float(i - 1) + Clamp01(float(i) - at);
            rows[size_t(i)]->SetLift((HeightOf(float(i)) - HeightOf(shown)) * Pitch);
        }
        if (climber.Id() == PlayerId()) ScrollTo(at);
        if (at > float(next)) {
            co_await NextFrame();
            continue;
        }
        ItemLeagueUserUI& passed = *rows[size_t(next + 1)];
        passed.UpdateVisual(**FindCached(passed.Id()), next + 2, *_league);
        if (IsItemOnScreen(next)) Sound::PlayOnce("event:/UI/rank_step", "position", float(from - next) / float(from - to));
    }
    climber.SetIsMove(false);
}

// Ranks and positions

int LeagueUsersVisualizerUI::IndexOf(int userId) const {
    const auto& rows = _items.InstantietedItemsInPlaceHolder();
    return int(std::ranges::find(rows, userId, &ItemLeagueUserUI::Id) - rows.begin());
}
float LeagueUsersVisualizerUI::HeightOf(float rank) const {
    return _itmAccendLeague->Object().ActiveSelf() ? rank + Clamp01(rank - (Promoted - 1)) : rank;
}
bool LeagueUsersVisualizerUI::IsItemOnScreen(int rank) const {
    if (const auto* briefing = GetInParents<AnimPanel>(); briefing && !briefing->IsShowed()) return false;
    const float top = HeightOf(float(rank)) * Pitch - _scroll->Offset();
    return top > -Pitch && top < _scroll->Get<Widget>()->Height();
}
void LeagueUsersVisualizerUI::ScrollTo(float rank) {
    // Scrolls to the top for the first five ranks, and to the end from the 45th on.
    _scroll->SetNormalizedPosition(Clamp01(1 - 0.025f * (rank + 1 - 5)));
    // In a portrait window, fewer rows are visible, and this one would be cut off.
    const float toShow = std::min((HeightOf(rank) + 1) * Pitch - _scroll->Get<Widget>()->Height(), _scroll->Range());
    if (_scroll->Offset() < toShow) _scroll->SetOffset(toShow);
}
