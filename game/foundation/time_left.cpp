#include "game/foundation/time_left.h"

#include "engine/core/text.h"
#include "game/foundation/localization.h"

int DayOfYear(DateTime date) { return (date.Date() - DateTime(date.Year(), 1, 1)).Days() + 1; }

bool IsTimeUp(TimeSpan left) { return left.ticks < TimeSpan::TicksPerMillisecond; }

std::string GetStrTimeLeft(TimeSpan left) {
    const auto unit = [](const char* key) { return Localizator::ByKey(key); };
    if (left.Days() > 0) return StrTime(left.Days(), unit("D"), left.Hours(), unit("H"));
    if (left.Hours() > 0) return StrTime(left.Hours(), unit("H"), left.Minutes(), unit("M"));
    if (left.Minutes() > 0) return StrTime(left.Minutes(), unit("M"), left.Seconds(), unit("S"));
    return left.Seconds() > 0 ? std::to_string(left.Seconds()) + unit("S") : "";
}

std::string StrMinutes(int seconds) {
    const auto twoDigits = [](int value) { return Format("{}{}", value / 10, value % 10); };
    return Format("{}:{}", twoDigits(seconds / 60 % 60), twoDigits(seconds % 60));
}

std::string StrTime(int value1, std::string_view s1, int value2, std::string_view s2) {
    std::string text = value1 > 0 ? Format("{}{}", value1, s1) : "";
    if (value2 > 0) text += Format(" {}{}", value2, s2);
    return text;
}
