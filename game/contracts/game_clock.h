#pragma once

#include "engine/core/date_time.h"

#include <optional>

/// The game's clock, by which everything that waits is counted. Runs with the game; the device's until the game is there.
namespace GameClock {
inline std::optional<DateTime>& Value() {
    static std::optional<DateTime> now;
    return now;
}
inline DateTime Now() { return Value() ? *Value() : DateTime::UtcNow(); }
}
