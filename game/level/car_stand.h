#pragma once

#include "game/actors/car_player.h"

/// Puts a car of the match onto a stand, to be looked at: whole, still and without what flies around it. It stays there.
void PutOnStand(Car_Player& car, Transform& stand);
