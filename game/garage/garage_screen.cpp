#include "game/garage/garage_screen.h"

#include "game/garage/garage_controller.h"

INTERFACE(GarageScreen)

void GarageScreen::Back() { Garage_Controller::Instance()->Back(); }
