#include "game/data/config/leagues.h"

#include "game/foundation/custom_extensions.h"
#include "game/foundation/try_your_luck.h"

ENUM_TYPE(PlayerIcons, "PlayerIcons")

const LeaguesConfig::Data::RewardList& LeaguesConfig::Data::GetRewardsByPosition(int position) const {
    const Rewards* found = FindRow(arrRewards, [&](const Rewards& row) { return row.position == position; });
    return found ? found->rewards : defaultRewards;
}

int LeaguesConfig::Data::GetRandomUserByPercent() const {
    std::vector<float> weights;
    for (const User& user : users) weights.push_back(user.percentDrop);
    return std::max(0, TryYourLuck::GetRandomItem(weights));
}

const LeaguesConfig::Data* LeaguesConfig::TryGetById(int id) const {
    return FindRow(_datas, [&](const Data& league) { return league.id == id; });
}

const std::string& LeaguesConfig::GetRandomPreloaderBackground() const {
    if (_preloaderBackGrounds.empty()) throw std::out_of_range("Arena backgrounds list is empty");
    return CustomExtensions::Random(_preloaderBackGrounds);
}

std::vector<int> LeaguesConfig::GetAllUnlockedIconsBy(PlayerIcons type, int leagueId) const {
    std::vector<int> ids;
    for (const Data& league : _datas) {
        if (league.id == leagueId) break;
        for (const auto& reward : league.rewardForWinLeague.Items())
            if (reward.Current.Is<PlayerIcons>() && reward.Current.As<PlayerIcons>() == type) ids.push_back(reward.value.id);
    }
    return ids;
}

namespace {
std::vector<int> Join(std::vector<int> first, const std::vector<int>& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}
}
std::vector<int> LeaguesConfig::GetAllUnlockedAvasByLeagueId(int leagueId) const {
    return Join(UsersIconsConfig::Instance().DefaultUnlockedAvas(), GetAllUnlockedIconsBy(PlayerIcons::AvaIcon, leagueId));
}
std::vector<int> LeaguesConfig::GetAllUnlockedFramesByLeagueId(int leagueId) const {
    return Join(UsersIconsConfig::Instance().DefaultUnlockedFrames(), GetAllUnlockedIconsBy(PlayerIcons::FrameIcon, leagueId));
}
