#pragma once

#include "game/actors/car_player.h"

/// Puts a car of the match on a stand for display: intact, at rest, without shield and drones. It stays there.
void PutOnStand(Car_Player& car, Transform& stand);
