#include "game/garage/garage_ui.h"

COMPONENT(Garage_UI)
COMPONENT(GarageCategoriesV3)
INTERFACE(GarageSection)
