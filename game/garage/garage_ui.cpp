#include "game/garage/garage_ui.h"

COMPONENT(Garage_UI)
COMPONENT(GarageCategoriesV3)
INTERFACE(GarageSection)

void Garage_UI::OnCreated() {
    BaseUI() = this;
    PanelOf(Contracts::Game::GameState::Exit) = PanelExit.Get();
}
