#include "game/garage/cars_section.h"

#include "game/data/progress/game_section.h"
#include "game/garage/garage_controller.h"

COMPONENT(GarageCars)

void GarageCars::Open() { Garage_Controller::Instance()->TryChangeCar(Progress::game().CurrentCarId); }
