#include "game/map/recurring/daily_calendar.h"

#include "engine/core/log.h"
#include "game/contracts/game_clock.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/transaction.h"
#include "game/data/rewards.h"
#include "game/services/analytics_manager.h"

namespace DailyCalendar {
namespace {
int WholeDaysPassed() { return (GameClock::Now() - Progress::game().TimeLastCollected_DailyBonus).Days(); }
int DaysInCalendar() { return int(DailyBonusConfig::Instance().DailyBonusesList.size()); }
}

bool IsCurrentDayCanGet() { return WholeDaysPassed() > 0; }
bool IsMissedReward() { return WholeDaysPassed() > 1; }
int NextDay() { return Progress::game().DaysCollected_DailyBonus + 1; }
DateTime WhenCanCollect() { return Progress::game().TimeLastCollected_DailyBonus.AddDays(1); }

void CheckDailyBonus() {
    const int day = NextDay();
    if (day < 1 || (day > DaysInCalendar() && IsCurrentDayCanGet())) ResetDailyBonus();
}

void ResetDailyBonus() {
    auto& game = Progress::game();
    if (game.DaysCollected_DailyBonus > 0) ++game.IndexDailyBonusCycle;
    game.DaysCollected_DailyBonus = 0;
    game.TimeLastCollected_DailyBonus = {}; // opens the first day, even if the clock has been set back
    Progress::Levels::ChangeToNextRewards_OnRestartDailyBonus();
}

std::optional<Reward> TakeDailyBonus_Successfully() {
    auto& game = Progress::game();
    const int day = NextDay();
    if (!IsCurrentDayCanGet() || day < 1 || day > DaysInCalendar()) return {};
    const Reward reward = DailyBonusConfig::Instance().GetBonusByDayNumber(day);

    const Transaction transaction;
    Rewards::Give(Rewards::From(reward), Rewards::Source::Bonus);
    game.RenewNotification(0, "Daily reward available!", TimeSpan::FromDays(1));
    game.TimeLastCollected_DailyBonus = GameClock::Now().Date().WithKind(DateTime::Kind::Utc);
    if (const auto record = game.GetProgressDailyBonusArrByDayNumber(day)) ++record->LastIndexCollectedBonus;
    if (++game.DaysCollected_DailyBonus > DaysInCalendar()) game.DaysCollected_DailyBonus = 0;
    Transaction::AfterCommit([label = Format("day {}", day)] {
        AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::daily_bonus, AnalyticsManager::EventAction::daily_bonus, label);
        AnalyticsManager::LogEventFA("daily_bonus", "daily_bonus", label);
        Log::Info("Collected bonus of {}", label);
    });
    return reward;
}
}
