#pragma once

#include "game/data/config/recurring.h"

#include <optional>

/// The calendar of daily rewards. A day opens at midnight UTC after the last reward was taken; missed days cost nothing. When all have
/// been taken, a new cycle with larger rewards starts.
namespace DailyCalendar {
using Reward = DailyBonusConfig::DailyBonusByDay;

/// Whether the next day's reward can be taken.
bool IsCurrentDayCanGet();
/// Whether the next day's reward could already have been taken a day ago.
bool IsMissedReward();
/// Number of the next day, from 1.
int NextDay();
/// When the next day opens.
DateTime WhenCanCollect();

/// Starts a new cycle if the old one is over. Call whenever the calendar is opened.
void CheckDailyBonus();
void ResetDailyBonus();
/// Gives the next day's reward to the player and closes that day. Empty if it isn't open.
std::optional<Reward> TakeDailyBonus_Successfully();
}
