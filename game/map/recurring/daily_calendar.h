#pragma once

#include "game/data/config/recurring.h"

#include <optional>

/// The calendar of daily rewards. A reward becomes available at midnight UTC after the last one was taken; missed days cost nothing.
/// When all have been taken, a new cycle with larger rewards starts.
namespace DailyCalendar {
using Reward = DailyBonusConfig::DailyBonusByDay;

/// Whether a reward is available now.
bool IsCurrentDayCanGet();
/// Whether the available reward could already have been taken yesterday.
bool IsMissedReward();
/// Number of the day whose reward comes next, from 1.
int NextDay();
/// When the next reward becomes available.
DateTime WhenCanCollect();

/// Starts a new cycle if the old one is over. Call whenever the calendar is opened.
void CheckDailyBonus();
void ResetDailyBonus();
/// Gives the available reward to the player. Returns nothing if there is none.
std::optional<Reward> TakeDailyBonus_Successfully();
}
