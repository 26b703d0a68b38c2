#pragma once

#include "game/garage/garage_ui.h"

/// Keeps the panels of the garage out of each other's way.
class Garage_Observer : public Tracked {
public:
    explicit Garage_Observer(Garage_UI& ui) : _ui(ui) {}
    void Init();
    /// Nothing of the garage is to be seen: what is a screen goes by itself.
    void HideScreens();

private:
    Garage_UI& _ui;
};
