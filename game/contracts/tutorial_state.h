#pragma once

/// True while a tutorial lesson is guiding the player. The back key is ignored then.
inline bool& IsActiveTutorial() {
    static bool active = false;
    return active;
}
