#pragma once

#include "game/garage/garage_ui.h"

/// Hides the panels of the garage that would be in the way of the one that opens.
class Garage_Observer : public Tracked {
public:
    explicit Garage_Observer(Garage_UI& ui) : _ui(ui) {}
    void Init();
    /// Called when something covers the garage: hides the panels that aren't screens. Those that are screens hide by themselves.
    void HideScreens();

private:
    Garage_UI& _ui;
};
