#pragma once

#include "game/actors/car_player.h"
#include "game/weapons/bomb_kinds.h"

/// A player's car with a built-in gun that points backward.
class Car_Player_Tankominator : public Car_Player {
public:
    void TryInitsGuns() override;
    void Revive() override;

    FIELDS_OF(Car_Player)
};

/// A player's car that drops bombs behind itself as long as it lives.
class CarPlayerLocomachine : public Car_Player {
public:
    void Init() override;
    void KillCompletely() override;
    void Revive() override;

    FIELDS_OF(Car_Player, _autoSpawnerBomb)

private:
    Ref<AutoSpawnerBomb> _autoSpawnerBomb;
};
