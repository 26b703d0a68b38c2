#pragma once

#include "engine/render/particles.h"
#include "game/contracts/cars.h"
#include "game/contracts/fight.h"

class Car;

/// Jaws of light in front of a player's car. They open with the turbo, grow stronger the longer they are open, and snap shut on the
/// first thing they touch, with a blast that hurts all opponents around.
class Car_Player_TurboBite : public Component {
public:
    void Init(Car& car);
    /// Opens the jaws, unless they are still reloading.
    void Show();
    void BiteEnemy();
    /// Closes the jaws without a blast.
    void Hide();
    bool IsBiting() const { return _isBites; }
    /// Keeps these jaws from dimming the light. Called for opponents: only the player's own jaws dim it.
    void DisableDimming() { _dimsLight = false; }
    void SetStartLightIntensity() { _shade.Release(); }

    FIELDS_OF(Component, JawTop_Transform, JawBot_Transform, BiteEffect, ExplosionPoint, AlphaSpeed, ScaleSpeed, ReloadTime,
              TurboPush_EnemyMultiplier, TurboPush_Radius, StartMultiplier, AddMultiplier_PerFrame, Light_Speed, minLightIntensity)

protected:
    void OnEnabled() override { Fade(0); }
    void OnDisabled() override;

private:
    Routine Bite();
    Routine ReturnLight(float from);
    void Boom();
    void Fade(float alpha);

    Ref<Transform> JawTop_Transform, JawBot_Transform, ExplosionPoint;
    Ref<ParticleEffect> BiteEffect;
    float AlphaSpeed = 1, ScaleSpeed = 1, ReloadTime = 2;
    float TurboPush_EnemyMultiplier = 500, TurboPush_Radius = 10;
    float StartMultiplier = 100, AddMultiplier_PerFrame = 0.5f;
    float Light_Speed = 1, minLightIntensity = 0.25f;

    Ref<Car> _car;
    bool _isBites = false, _isBusy = false;
    bool _dimsLight = true;
    float _multiplier = 0;
    Fight::Hold _shade; // dims the light while the jaws are open
    RoutineHandle _routine;
};
