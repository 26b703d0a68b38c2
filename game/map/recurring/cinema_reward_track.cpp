#include "game/map/recurring/cinema_reward_track.h"

#include "engine/core/text.h"
#include "game/contracts/game_clock.h"
#include "game/data/progress/transaction.h"
#include "game/data/progress/weekly.h"
#include "game/services/analytics_manager.h"

Reward CinemaRewardTrack::At(int panel) {
    const auto& line = Progress::cinema();
    const auto& rows = CinemaConfig::Instance().Panels.at(size_t(panel)).Rewards;
    const auto& row = rows.at(size_t(line.RewardsIndex.at(size_t(panel))));
    return Rewards::From(row.Type, row.RewardCount, row.RewardID);
}

std::optional<Reward> CinemaRewardTrack::TakeNext() {
    auto& line = Progress::cinema();
    if (!line.IsPaneTimeEnd()) return {};
    const Reward reward = At(line.CollectedPanelsCount);
    const Transaction transaction;
    Rewards::Give(reward);
    ++line.CollectedPanelsCount;
    line.LastPanel_Time = GameClock::Now();
    Transaction::AfterCommit([count = line.CollectedPanelsCount] {
        AnalyticsManager::LogEventFA("ad_watch_cinema");
        AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::video, AnalyticsManager::EventAction::ads_watched, Format("cinema {}", count),
                                   -1);
    });
    return reward;
}

DateTime CinemaRewardTrack::EndTime() { return Progress::cinema().StartTime.AddHours(CinemaConfig::Instance().HoursToResetPanels); }
