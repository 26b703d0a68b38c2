#pragma once

#include "game/actors/car_enemy.h"
#include "game/foundation/position_wrappers.h"
#include "game/weapons/box_weapons.h"

class Bomb;
class BombCatapult;

/// An enemy that chases a target, shocks it, and then roams while its shocker reloads.
class CarAlternator : public Car_Enemy {
public:
    std::shared_ptr<AbstractDrive> MakeDrive() override;
    FIELDS_OF(Car_Enemy, _shocker, _model)

protected:
    void OnFirstFrame() override;

private:
    Ref<Shocker> _shocker;
    Shocker::Model _model{2, 4, 0.1f};
};

/// An enemy that breathes fire.
class CarAsh : public Car_Enemy {
public:
    FIELDS_OF(Car_Enemy, _flamer, _model)

protected:
    void OnFirstFrame() override;

private:
    Ref<Flamer> _flamer;
    Flamer::Model _model{3, 5, 0.1f};
};

/// An enemy that throws bombs at targets in front of it.
class CarCatapult : public Car_Enemy {
public:
    struct Model {
        float maxDistanceToThrow = 20;
        float minAngleToThrow = -30, maxAngleToThrow = 30; // degrees from the car's nose, positive to the left
        float predictionValue = 3;                         // units; aims at most this far ahead of a moving target
        Pool::GFXs gfxPlace = Pool::GFXs::gfx_bombPlace_alien;
        FIELDS(maxDistanceToThrow, minAngleToThrow, maxAngleToThrow, predictionValue, gfxPlace)
    };
    /// Returns null if there is no target in range.
    IActor* FindTargetInRadiusThrow() const;
    FIELDS_OF(Car_Enemy, _bombCatapult, _model)

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    Routine LogicCor();
    void OnThrowing(Vec3 target);

    Ref<BombCatapult> _bombCatapult;
    Model _model;
    PositionWrapper _aim{{}};
};

/// An enemy that drives from place to place and doesn't hunt.
class CarEnemyEscaper : public Car_Enemy {
public:
    std::shared_ptr<AbstractDrive> MakeDrive() override;
    float radiusWalk = 15;
    FIELDS_OF(Car_Enemy, radiusWalk)
};
