#pragma once

#include "game/contracts/outside.h"

#include <utility>

/// Leaves the game's clock to the test. Who comes back from a film, or starts the game, would ask for the true time.
class TestClock {
public:
    using Server = decltype(Outside::loadTime);
    explicit TestClock(Server server = [](auto, auto) {}) : _loadTime(std::exchange(Outside::Get().loadTime, std::move(server))) {}
    ~TestClock() { Outside::Get().loadTime = _loadTime; }

private:
    Server _loadTime;
};
