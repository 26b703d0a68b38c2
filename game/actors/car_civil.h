#pragma once

#include "game/actors/car.h"
#include "game/contracts/pool_keys.h"

class BarSystem;
class CarCivilSound;

/// Harmless traffic: drives somewhere, waits a while, drives somewhere else.
class Car_Civil : public Car {
public:
    void KillCompletely() override;
    virtual void UpdateHpBar();

    Pool::Enemy CocoonTranformToEnemyType = Pool::Enemy::enemy_01_01;
    Ref<BarSystem> hpBarSystem;

    FIELDS_OF(Car, CocoonTranformToEnemyType, hpBarSystem, carCivilSoundSystem, DeathDelay_Sec, _radiusWalk, _minCountFrameToSearchTarget,
              _maxCountFrameToSearchTarget)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStep() override;
    bool GetDmgByType(const Hit& hit) override;

private:
    Routine Leave();
    void SetLayers(int layer);

    Ref<CarCivilSound> carCivilSoundSystem;
    float DeathDelay_Sec = 3, _radiusWalk = 15;
    int _minCountFrameToSearchTarget = 50, _maxCountFrameToSearchTarget = 150;
};
