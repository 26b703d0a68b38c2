#pragma once

#include "engine/core/enums.h"

#include <cstdint>
#include <string>
#include <string_view>

/// A duration in ticks of 100 ns. Its parts, such as `Hours`, are truncated toward zero and carry its sign.
struct TimeSpan {
    static constexpr int64_t TicksPerMillisecond = 10'000;
    static constexpr int64_t TicksPerSecond = 10'000'000;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

    int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

    constexpr int Days() const { return int(ticks / TicksPerDay); }
    constexpr int Hours() const { return int(ticks / TicksPerHour % 24); }
    constexpr int Minutes() const { return int(ticks / TicksPerMinute % 60); }
    constexpr int Seconds() const { return int(ticks / TicksPerSecond % 60); }
    constexpr double TotalHours() const { return double(ticks) / TicksPerHour; }
    constexpr double TotalMinutes() const { return double(ticks) / TicksPerMinute; }
    constexpr double TotalSeconds() const { return double(ticks) / TicksPerSecond; }

    TimeSpan operator+(TimeSpan other) const;
    TimeSpan operator-(TimeSpan other) const;
    constexpr auto operator<=>(const TimeSpan&) const = default;
};

/// A point in time: ticks of 100 ns since the start of the year 1, and the kind of clock that it was read from. Arithmetic stops at
/// the first and last possible time. Comparisons ignore the kind.
class DateTime {
public:
    CLASS_ENUM(Kind, Unspecified, Utc, Local)

    static constexpr int64_t MaxTicks = 3'155'378'975'999'999'999;

    constexpr DateTime() = default;
    explicit constexpr DateTime(int64_t ticks, Kind kind = Kind::Unspecified)
        : _ticks(ticks < 0          ? 0
                 : ticks > MaxTicks ? MaxTicks
                                    : ticks),
          _kind(kind) {}
    /// Fields out of range are clamped to the nearest valid date.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);

    /// The device's clock in UTC. Tests can set it; from then on it doesn't advance by itself.
    static DateTime UtcNow();
    /// The current time in the device's time zone.
    static DateTime Now() { return UtcNow().ToLocal(); }
    static void SetDeviceTime(DateTime utc);
    static void UseRealDeviceTime();
    static constexpr DateTime MinValue() { return {}; }
    static constexpr DateTime MaxValue() { return DateTime(MaxTicks); }
    static DateTime FromUnixSeconds(double seconds);

    /// Formats the time like "2024-05-01T12:30:15.25", with up to 7 decimals. UTC ends with Z, local time with its offset, such as
    /// +03:00.
    std::string ToIso() const;
    /// Parses the format of `ToIso`; false if the text is invalid. A time with an offset is converted to the device's time zone.
    static bool ParseIso(std::string_view text, DateTime& date);

    constexpr int64_t Ticks() const { return _ticks; }
    constexpr Kind GetKind() const { return _kind; }
    constexpr DateTime WithKind(Kind kind) const { return DateTime(_ticks, kind); }
    /// Treats a time of unspecified kind as UTC; `ToUtc` treats it as local.
    DateTime ToLocal() const;
    DateTime ToUtc() const;
    /// Returns the local time zone's offset from UTC at this time. Treats a time of any kind as UTC.
    TimeSpan ZoneOffset() const;

    int Year() const;
    int Month() const;
    int Day() const;
    constexpr int Hour() const { return int(_ticks / TimeSpan::TicksPerHour % 24); }
    constexpr int Minute() const { return int(_ticks / TimeSpan::TicksPerMinute % 60); }
    constexpr int Second() const { return int(_ticks / TimeSpan::TicksPerSecond % 60); }
    constexpr DateTime Date() const { return DateTime(_ticks - _ticks % TimeSpan::TicksPerDay, _kind); }

    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const;
    constexpr TimeSpan operator-(const DateTime& other) const { return {_ticks - other._ticks}; }
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
    DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    constexpr bool operator==(const DateTime& other) const { return _ticks == other._ticks; }
    constexpr auto operator<=>(const DateTime& other) const { return _ticks <=> other._ticks; }

private:
    int64_t _ticks = 0;
    Kind _kind = Kind::Unspecified;
};
