#pragma once

#include "game/actors/bosses.h"
#include "game/contracts/fight.h"

class ParticleEffect;

class Animator;

class CarBossChafer;

/// Glowing jaws that dim the level's light while they are open. They bite once each time they open.
class CarBoss_TurboBite : public Component {
public:
    void Show();
    void Hide() { _isBites = false; }
    void Bite(IActor& actor, CarBossChafer& boss, float damage);
    /// Closes the jaws and restores the light immediately.
    void Disable();
    bool IsBiting() const { return _isBites; }

    FIELDS_OF(Component, biteAnimator, jawLeft_Transform, jawRight_Transform, biteEffect, alphaSpeed, scaleSpeed, reloadTime, light_Speed,
              minLightIntensity)

protected:
    void OnEnabled() override { SetJaws(0); }
    void OnDisabled() override {
        _isBites = _isBusy = false;
        _shade.Release();
    }

private:
    Routine Open();
    Routine ReturnLight(float from);
    void SetJaws(float scale);

    Ref<Animator> biteAnimator;
    Ref<Transform> jawLeft_Transform, jawRight_Transform;
    Ref<ParticleEffect> biteEffect;
    float alphaSpeed = 1, scaleSpeed = 1;
    float reloadTime = 2; // seconds
    float light_Speed = 1, minLightIntensity = 0.35f;
    bool _isBites = false, _isBusy = false;
    Fight::Hold _shade;
};

/// Charges when it has a clear view of the player, for two and a half seconds at most, and bites once.
class CarBossChafer : public AbstractCarBoss {
public:
    void EatAction(IActor& actor) override;

    FIELDS_OF(AbstractCarBoss, turboBiteSystem, minDistToTurboBite, maxDistToTurboBite, dmgTurboBite, timeReloadTurboBite, timeDurationTurboBite,
              turboMaxSpeedAcceleration, turboMaxSpeed, minAngleToTurboBite)

protected:
    void OnEnabled() override;
    void GiveUp() override;

private:
    Routine Charge();
    bool CanAct() const { return Fight::IsGamePlay() && !IsShocked(); }
    bool SeesTarget() const;
    void Push();

    Ref<CarBoss_TurboBite> turboBiteSystem;
    float minDistToTurboBite = 5, maxDistToTurboBite = 15;
    float dmgTurboBite = 20;
    float timeReloadTurboBite = 7, timeDurationTurboBite = 2.5f; // seconds
    float turboMaxSpeedAcceleration = 50, turboMaxSpeed = 500;   // acceleration and squared top speed of the charge
    float minAngleToTurboBite = 10;                              // the boss charges only at targets within this many degrees of straight ahead
    bool _isStopedTurboBite = false;
    RoutineHandle _charge;
};
