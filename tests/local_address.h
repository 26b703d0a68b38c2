#pragma once

#include <string>

#include <unistd.h>

/// An address of this machine that no other test process uses at the same time.
inline std::string LocalAddress() {
    const int id = getpid();
    return "127." + std::to_string(1 + id / 62500 % 250) + "." + std::to_string(1 + id / 250 % 250) + "." + std::to_string(1 + id % 250);
}
