#pragma once

#include "engine/core/enums.h"

#include <cstdint>
#include <string>
#include <string_view>

/// A length of time in ticks of 100 ns. Its parts are truncated towards zero and carry its sign.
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

/// A moment: ticks of 100 ns since the first day of year 1, and whose clock it was read from. Additions stop at the first
/// and the last moment. Comparisons look at the ticks alone.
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
    /// Parts out of range are clamped to the nearest real date.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);

    /// The device's clock. Tests may set and move it; it then stands still by itself.
    static DateTime UtcNow();
    /// The same moment in the device's zone.
    static DateTime Now() { return UtcNow().ToLocal(); }
    static void SetDeviceTime(DateTime utc);
    static void UseRealDeviceTime();
    static constexpr DateTime MinValue() { return {}; }
    static constexpr DateTime MaxValue() { return DateTime(MaxTicks); }
    static DateTime FromUnixSeconds(double seconds);

    /// "2024-05-01T12:30:15.25", with up to 7 digits behind the point; UTC ends with Z, local time with its distance: +03:00.
    std::string ToIso() const;
    /// The same way back. A local time is brought into the device's zone. False when the text is none.
    static bool ParseIso(std::string_view text, DateTime& date);

    constexpr int64_t Ticks() const { return _ticks; }
    constexpr Kind GetKind() const { return _kind; }
    constexpr DateTime WithKind(Kind kind) const { return DateTime(_ticks, kind); }
    /// An unspecified moment counts as UTC here and as local in `ToUtc`.
    DateTime ToLocal() const;
    DateTime ToUtc() const;
    /// How far local clocks are ahead of UTC at this moment.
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
