#pragma once

/// True while a tutorial leads the player; the back key does nothing then.
inline bool& IsActiveTutorial() {
    static bool active = false;
    return active;
}
