#pragma once

#include "game/contracts/outside.h"

#include <utility>

/// Lets the test control the game's clock. Otherwise the game would request the true time at its start and after ads.
class TestClock {
public:
    using Server = decltype(Outside::loadTime);
    explicit TestClock(Server server = [](auto, auto) {}) : _loadTime(std::exchange(Outside::Get().loadTime, std::move(server))) {}
    ~TestClock() { Outside::Get().loadTime = _loadTime; }

private:
    Server _loadTime;
};
