#pragma once

#include "game/data/config/recurring.h"

#include <optional>

/// The calendar of daily rewards. A day opens at midnight, UTC, after the last one was taken; a missed day costs nothing. When
/// all are taken a new cycle begins, whose rewards are larger.
namespace DailyCalendar {
using Reward = DailyBonusConfig::DailyBonusByDay;

/// The next day's reward may be taken.
bool IsCurrentDayCanGet();
/// It could have been taken a day ago.
bool IsMissedReward();
/// The day that comes next, from 1.
int NextDay();
/// When it opens.
DateTime WhenCanCollect();

/// Begins a new cycle when one is due. To be called whenever the calendar is opened.
void CheckDailyBonus();
void ResetDailyBonus();
/// Gives the next day's reward to the player and closes the day; none when it isn't open.
std::optional<Reward> TakeDailyBonus_Successfully();
}
