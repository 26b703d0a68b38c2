#pragma once

#include "engine/scene/frame.h"

#include <chrono>
#include <functional>
#include <string>
#include <thread>

#include <unistd.h>

/// An address of this machine that no other test process uses at the same time.
inline std::string LocalAddress() {
    const int id = getpid();
    return "127." + std::to_string(1 + id / 62500 % 250) + "." + std::to_string(1 + id / 250 % 250) + "." + std::to_string(1 + id % 250);
}

/// Frames on real time until it is so: servers don't live on a test's virtual time. They may take long on a busy machine, so
/// the game's clock never goes faster than theirs.
inline bool WaitFor(const std::function<bool()>& condition, float seconds = 120) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(seconds);
    while (!condition() && std::chrono::steady_clock::now() < end) {
        Frame::Advance(0.002f);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return condition();
}
