#include "game/arena/league_settlement.h"

#include "engine/core/log.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/users.h"
#include "game/data/box_transactions.h"
#include "game/data/progress/profile.h"
#include "game/garage/unboxing/reward_unboxing_controller.h"

COMPONENT(LeagueSettlement)

namespace {
struct OpenedBox {
    Reward::BoxType type;
    std::vector<Reward> content;
};

/// Gives a reward to the player. Arena boxes are opened immediately, one per reward, and added to `opened`.
void EnrollRewards(const SerializedEnum& kind, int id, int count, std::vector<OpenedBox>& opened) {
    if (kind.Is<PlayerIcons>()) {
        const auto& user = Progress::user();
        if (const auto icon = kind.As<PlayerIcons>() == PlayerIcons::AvaIcon ? user.GetAvaById(id) : user.GetFrameById(id)) icon->isUnlocked = true;
        return;
    }
    const Reward reward = Rewards::From(kind, count, id);
    if (reward.box >= Reward::BoxType::Arena1 && reward.box <= Reward::BoxType::Arena5)
        opened.push_back({reward.box, BoxTransactions::OpenBox(reward.box)});
    else Rewards::Give(reward, Rewards::Source::Bonus);
}
void Enroll(const LeaguesConfig::Data::RewardList& rewards, std::vector<OpenedBox>& opened) {
    for (const auto& [kind, reward] : rewards.Items()) try {
            EnrollRewards(kind, reward.id, reward.count, opened);
        } catch (const std::exception& error) {
            Log::Error("A league can't pay that: {}", error.what()); // the other rewards are still given
        }
}
}

void LeagueSettlement::OnCreated() {
    _leagueEnded->onClickTakeReward.Add(*this, [this](const LeagueEnded::Model& model) { Take(model); });
    _nextLeagueTransition->onClickTakeReward.Add(*this, [this] { _nextLeagueTransition->Hide(); });
    _nextLeagueTransition->onClickGo.Add(*this, [this] { _nextLeagueTransition->Hide(); });
    LeaguesManager::onEndedLeague.Add(*this, [this] { CheckLeagueCanTakeRewards(); });
}

void LeagueSettlement::CheckLeagueCanTakeRewards() {
    const auto league = Progress::arena().CurrentLeague();
    if (!league || !league->isExistReward) return;
    const auto& repository = GameBase::usersRepository();
    const auto ranking = UsersUtility::SortByKillsButPlayerUpper(repository.GetUsersByLeagueId(league->id));
    const auto player = std::ranges::find(ranking, repository.GetCurrent());
    _leagueEnded->SetModel({league->id, int(player - ranking.begin()) + 1});
    _leagueEnded->UpdateVisual();
    _leagueEnded->Show();
}

void LeagueSettlement::Take(const LeagueEnded::Model& model) {
    _leagueEnded->Hide();
    auto& arena = Progress::arena();
    const auto league = arena.CurrentLeague();
    if (!league || !std::exchange(league->isExistReward, false)) return; // the button was pressed twice
    const NextLeagueTransitionUI::Model next{arena.currentLeagueId, arena.nextLeagueIdCanStart};
    _nextLeagueTransition->SetModel(next);
    std::vector<OpenedBox> opened;
    {
        const Transaction transaction;
        Enroll(model.GetRewards(), opened);
        Enroll(next.GetRewards(), opened);
    }
    if (auto* presentation = RewardUnboxingController::Instance())
        for (OpenedBox& box : opened) presentation->ShowOpened(box.type, false, std::move(box.content));
    Start(ShowTransition());
}
Routine LeagueSettlement::ShowTransition() {
    co_await Until([] {
        const auto* boxes = RewardUnboxingController::Instance();
        return !boxes || !boxes->IsShowed();
    });
    _nextLeagueTransition->UpdateVisual();
    _nextLeagueTransition->Show();
}
