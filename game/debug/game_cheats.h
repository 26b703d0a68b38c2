#pragma once

#include "engine/scene/component.h"

/// A menu of cheats to reach any screen and state quickly. Each takes effect immediately, on the saved game or the running scene.
class GameCheats : public Component {
public:
    /// Creates the menu if there is none yet, and makes the "CUSTOM" button of the developer panel open it.
    static void Wire();
    /// Does nothing until the developer tools are unlocked.
    void Show();

    FIELDS_OF(Component)

private:
    int cheatsWindowID = -1;
};
