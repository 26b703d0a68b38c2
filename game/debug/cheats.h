#pragma once

#include <span>

struct Cheat {
    const char* name;
    void (*act)(); ///< does nothing if the cheat is for a screen that isn't open
};

/// Returns all cheats, in the order of the menu.
std::span<const Cheat> AllCheats();
