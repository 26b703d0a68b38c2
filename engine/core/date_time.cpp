#include "engine/core/date_time.h"

#include "engine/core/text.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>

namespace {
constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000;

int64_t AddSaturating(int64_t a, int64_t b) {
    int64_t sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return b > 0 ? INT64_MAX : INT64_MIN;
}

std::chrono::year_month_day DateOf(int64_t ticks) {
    return std::chrono::sys_days(std::chrono::days(ticks / TimeSpan::TicksPerDay - UnixEpochTicks / TimeSpan::TicksPerDay));
}

void AppendPadded(std::string& out, int64_t number, int digits) {
    const std::string text = std::to_string(number);
    if (int(text.size()) < digits) out.append(size_t(digits) - text.size(), '0');
    out += text;
}

constexpr int64_t Real = -1;
std::atomic<int64_t> deviceTicks = Real; // atomic, as the built-in servers read it on their own thread
}

TimeSpan TimeSpan::FromSeconds(double seconds) {
    const double ticks = seconds * double(TicksPerSecond);
    if (std::isnan(ticks)) return {};
    if (ticks >= 9.2e18) return {INT64_MAX};
    if (ticks <= -9.2e18) return {INT64_MIN};
    return {std::llround(ticks)};
}

TimeSpan TimeSpan::operator+(TimeSpan other) const { return {AddSaturating(ticks, other.ticks)}; }
TimeSpan TimeSpan::operator-(TimeSpan other) const { return {AddSaturating(ticks, other.ticks == INT64_MIN ? INT64_MAX : -other.ticks)}; }

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) : _kind(kind) {
    using namespace std::chrono;
    const auto y = std::chrono::year(std::clamp(year, 1, 9999));
    const auto m = std::chrono::month(unsigned(std::clamp(month, 1, 12)));
    const unsigned last = unsigned((y / m / std::chrono::last).day());
    const sys_days date = y / m / std::chrono::day(unsigned(std::clamp(day, 1, int(last))));
    const int64_t seconds = std::clamp(hour, 0, 23) * 3600 + std::clamp(minute, 0, 59) * 60 + std::clamp(second, 0, 59);
    _ticks = UnixEpochTicks + date.time_since_epoch().count() * TimeSpan::TicksPerDay + seconds * TimeSpan::TicksPerSecond;
}

DateTime DateTime::UtcNow() {
    if (const int64_t ticks = deviceTicks; ticks != Real) return DateTime(ticks, Kind::Utc);
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return DateTime(UnixEpochTicks + std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100, Kind::Utc);
}

void DateTime::SetDeviceTime(DateTime utc) { deviceTicks = utc._ticks; }
void DateTime::UseRealDeviceTime() { deviceTicks = Real; }

DateTime DateTime::FromUnixSeconds(double seconds) { return DateTime(UnixEpochTicks, Kind::Utc) + TimeSpan::FromSeconds(seconds); }

TimeSpan DateTime::ZoneOffset() const {
    const std::time_t seconds = (_ticks - UnixEpochTicks) / TimeSpan::TicksPerSecond;
    std::tm local{};
    tzset(); // the time zone may have changed since the last call
    if (!localtime_r(&seconds, &local)) return {};
    return {int64_t(local.tm_gmtoff) * TimeSpan::TicksPerSecond};
}

DateTime DateTime::ToLocal() const { return _kind == Kind::Local ? *this : (*this + ZoneOffset()).WithKind(Kind::Local); }
DateTime DateTime::ToUtc() const {
    if (_kind == Kind::Utc) return *this;
    // `ZoneOffset` expects UTC, so the first result is only a guess. Correcting it once matters on the days when the clocks change.
    const DateTime guess = *this - ZoneOffset();
    return (*this - guess.ZoneOffset()).WithKind(Kind::Utc);
}

int DateTime::Year() const { return int(DateOf(_ticks).year()); }
int DateTime::Month() const { return int(unsigned(DateOf(_ticks).month())); }
int DateTime::Day() const { return int(unsigned(DateOf(_ticks).day())); }

DateTime DateTime::operator+(TimeSpan span) const { return DateTime(AddSaturating(_ticks, span.ticks), _kind); }
DateTime DateTime::operator-(TimeSpan span) const {
    return DateTime(AddSaturating(_ticks, span.ticks == INT64_MIN ? INT64_MAX : -span.ticks), _kind);
}

std::string DateTime::ToIso() const {
    std::string out;
    out.reserve(33);
    AppendPadded(out, Year(), 4);
    out += '-';
    AppendPadded(out, Month(), 2);
    out += '-';
    AppendPadded(out, Day(), 2);
    out += 'T';
    AppendPadded(out, Hour(), 2);
    out += ':';
    AppendPadded(out, Minute(), 2);
    out += ':';
    AppendPadded(out, Second(), 2);
    if (const int64_t rest = _ticks % TimeSpan::TicksPerSecond) {
        out += '.';
        AppendPadded(out, rest, 7);
        while (out.back() == '0') out.pop_back();
    }
    if (_kind == Kind::Utc) out += 'Z';
    if (_kind == Kind::Local) {
        const int64_t minutes = (*this - ToUtc()).ticks / TimeSpan::TicksPerMinute;
        out += minutes < 0 ? '-' : '+';
        AppendPadded(out, std::abs(minutes) / 60, 2);
        out += ':';
        AppendPadded(out, std::abs(minutes) % 60, 2);
    }
    return out;
}

bool DateTime::ParseIso(std::string_view text, DateTime& date) {
    text = Trim(text);
    const auto number = [&](size_t start, size_t length) {
        return start + length <= text.size() ? ParseInt(text.substr(start, length)) : std::nullopt;
    };
    const auto year = number(0, 4), month = number(5, 2), day = number(8, 2), hour = number(11, 2), minute = number(14, 2), second = number(17, 2);
    if (!year || !month || !day || !hour || !minute || !second || text[4] != '-' || text[10] != 'T') return false;
    if (*year < 1 || *month < 1 || *month > 12 || *day < 1 || *day > 31 || *hour > 23 || *minute > 59 || *second > 59) return false;
    date = DateTime(*year, *month, *day, *hour, *minute, *second);
    text.remove_prefix(19);
    if (!text.empty() && text[0] == '.') {
        size_t digits = 1;
        int64_t ticks = 0;
        for (; digits < text.size() && text[digits] >= '0' && text[digits] <= '9'; ++digits)
            if (digits <= 7) ticks = ticks * 10 + (text[digits] - '0');
        for (size_t i = digits; i <= 7; ++i) ticks *= 10;
        date += TimeSpan{ticks};
        text.remove_prefix(digits);
    }
    if (text.empty()) return true;
    if (text == "Z") {
        date = date.WithKind(Kind::Utc);
        return true;
    }
    if (text.size() != 6 || (text[0] != '+' && text[0] != '-')) return false;
    const auto hours = ParseInt(text.substr(1, 2)), minutes = ParseInt(text.substr(4, 2));
    if (!hours || !minutes) return false;
    const TimeSpan ahead{(*hours * 60 + *minutes) * TimeSpan::TicksPerMinute * (text[0] == '-' ? -1 : 1)};
    date = (date - ahead).WithKind(Kind::Utc).ToLocal();
    return true;
}
