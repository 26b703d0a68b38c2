#pragma once

#include "engine/core/date_time.h"

#include <optional>

/// The game's clock, used for everything that takes real time, such as unlocking a gift box. Advances while the game runs. Until it's
/// set, the device's clock is used.
namespace GameClock {
inline std::optional<DateTime>& Value() {
    static std::optional<DateTime> now;
    return now;
}
inline DateTime Now() { return Value() ? *Value() : DateTime::UtcNow(); }
}
