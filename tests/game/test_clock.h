#pragma once

#include "game/contracts/service_hooks.h"

#include <utility>

/// Lets the test control the game's clock. Otherwise the game would request the true time at its start and after ads.
class TestClock {
public:
    using Server = decltype(ServiceHooks::loadTime);
    explicit TestClock(Server server = [](auto, auto) {}) : _loadTime(std::exchange(ServiceHooks::Get().loadTime, std::move(server))) {}
    ~TestClock() { ServiceHooks::Get().loadTime = _loadTime; }

private:
    Server _loadTime;
};
