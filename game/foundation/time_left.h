#pragma once

#include "engine/core/date_time.h"

#include <string>
#include <string_view>

/// Returns 1 for January 1.
int DayOfYear(DateTime date);
/// True if less than a millisecond is left.
bool IsTimeUp(TimeSpan timeSpanLeft);
/// Returns the time in its two largest units, e.g. "1D 5H"; empty if less than a second is left.
std::string GetStrTimeLeft(TimeSpan timeSpan);
/// Returns minutes and seconds, e.g. "02:05". Leaves out whole hours.
std::string StrMinutes(int seconds);
/// Joins two numbers with their units. Leaves out numbers that aren't positive.
std::string StrTime(int value1, std::string_view s1, int value2, std::string_view s2);
