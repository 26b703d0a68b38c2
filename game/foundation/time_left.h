#pragma once

#include "engine/core/date_time.h"

#include <string>
#include <string_view>

/// Starts at 1.
int DayOfYear(DateTime date);
/// True if less than a millisecond is left.
bool IsTimeUp(TimeSpan timeSpanLeft);
/// The two largest units, "1D 5H"; empty when nothing is left.
std::string GetStrTimeLeft(TimeSpan timeSpan);
/// "02:05"; the hours are left out.
std::string StrMinutes(int seconds);
/// Joins two numbers with their units. Leaves out numbers that aren't positive.
std::string StrTime(int value1, std::string_view s1, int value2, std::string_view s2);
