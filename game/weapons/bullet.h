#pragma once

#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/pool_v2.h"

class Car;
class Collider;

/// Flies so far each step, straight or after somebody, and looks along its way for what it hit. Take it from its pool, place, aim
/// and activate it, then `Init` it. Every hit ends it.
class Bullet : public BasePoolElement {
public:
    /// `onEnd` is told where it ends, once.
    void Init(Teams team, IActor* target, float dmg, const Weapon& weapon = {}, std::function<void(Vec3)> onEnd = {});

    Ref<Car> BulletFromCar; ///< the attacker, if a car fired it

    float Dmg = 100;
    float LifeTime = 10;          // seconds
    float SpeedAcseleration = 10; // units a step
    bool AvtoTargeting = false;
    float RotateSpeed = 10;    // degrees a step
    float TimeToRotate = 0.2f; // seconds before it turns after its target
    Pool::ProjectilesImpacts ProjectileImpact = Pool::ProjectilesImpacts::bullet_small_impact;
    bool Explosion_On = false;
    Pool::Exp Explosion_effect{};
    float Dmg_RadiusCheck = 5, Explosion_Radius = 5, Explosion_Force = 5000, Explosion_CenterYOffset = -0.5f;

    FIELDS_OF(BasePoolElement, Dmg, LifeTime, SpeedAcseleration, AvtoTargeting, RotateSpeed, TimeToRotate, ProjectileImpact, Explosion_On,
              Explosion_effect, Dmg_RadiusCheck, Explosion_Radius, Explosion_Force, Explosion_CenterYOffset)

protected:
    void OnEnabled() override;
    void OnStep() override;
    void OnDisabled() override;

private:
    void TurnToTarget();
    void CheckCollision();
    /// False when it went into somebody of its own side, or into nothing that breaks.
    bool Hit(Collider& other, Vec3 point);
    bool IsOwnDrone(const Collider& other) const; // these let it through
    void ShowImpact(Vec3 point);
    void Boom(Vec3 point);
    void Explode();
    void ShowExplosion(Vec3 point);
    void Deactivate();

    Teams _team{};
    Weapon _weapon; // that fired it
    Ref<IActor> Target;
    std::function<void(Vec3)> _onEnd;
    Vec3 _lastPosition;
    int _steps = 0; // since it was fired
};
