#pragma once

#include <span>

struct Cheat {
    const char* name;
    void (*act)(); ///< does nothing where the screen that it is about isn't open
};

/// In the order of the menu.
std::span<const Cheat> AllCheats();
