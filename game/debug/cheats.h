#pragma once

#include <span>

struct Cheat {
    const char* name;
    void (*act)(); ///< does nothing unless the screen that it's for is open
};

/// Returns all cheats, in the order of the menu.
std::span<const Cheat> AllCheats();
