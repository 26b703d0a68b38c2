#pragma once

#include "engine/core/enums.h"

/// Where objects lie. `assets/config/layers.json` has the same names for files and says who meets whom.
namespace Layers {
NUMBERS(Layer, Plain = 0, Player = 8, Enemy = 9, EnemyDeath = 10, Object = 11, ObjectOff = 12, Ground = 13, CollectibleObject = 15, CarVolume = 16,
        TestRoom = 17, Scraps = 18, HollowObjs = 19, HollowScraps = 20, DestObjs = 21, Bullet = 22, NoCollision = 23, Ruby = 24, Picture = 31)
}
