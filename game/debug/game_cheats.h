#pragma once

#include "engine/scene/component.h"

/// A menu of cheats that brings every screen and state within reach. Each one acts at once, on the saved game or on what runs.
class GameCheats : public Component {
public:
    /// Makes the menu, unless there is one, and puts it behind the button "CUSTOM" of the developers' panel.
    static void Wire();
    /// Nothing, until the developers' tools may be used.
    void Show();

    FIELDS_OF(Component)

private:
    int cheatsWindowID = -1;
};
