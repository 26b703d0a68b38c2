#pragma once

#include "engine/core/enums.h"

/// Layers of scene objects. `assets/config/layers.json` has the same names and says which layers collide.
namespace Layers {
UNSCOPED_ENUM(Layer, Plain = 0, Player = 8, Enemy = 9, EnemyDeath = 10, Object = 11, ObjectOff = 12, Ground = 13, Barrier = 14,
              CollectibleObject = 15, CarVolume = 16, TestRoom = 17, Scraps = 18, HollowObjs = 19, HollowScraps = 20, DestObjs = 21, Bullet = 22,
              NoCollision = 23, Ruby = 24, Picture = 31)
}
