#pragma once

#include "engine/scene/frame.h"

#include <chrono>
#include <functional>
#include <string>
#include <thread>

#include <unistd.h>

/// Returns an address of this machine that no other test process uses at the same time.
inline std::string LocalAddress() {
    const int id = getpid();
    return "127." + std::to_string(1 + id / 62500 % 250) + "." + std::to_string(1 + id / 250 % 250) + "." + std::to_string(1 + id % 250);
}

/// Runs frames in real time until the condition is met, as servers don't follow a test's virtual time. Servers may be slow on a busy
/// machine, so the game's clock never runs faster than theirs.
inline bool WaitFor(const std::function<bool()>& condition, float seconds = 120) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(seconds);
    while (!condition() && std::chrono::steady_clock::now() < end) {
        Frame::Advance(0.002f);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return condition();
}
