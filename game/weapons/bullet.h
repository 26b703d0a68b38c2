#pragma once

#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/pool_v2.h"

class Car;
class Collider;

/// Moves a fixed distance per physics step, straight or homing, and casts a ray along that distance to find hits. Ends at the first
/// hit. To fire one, take it from its pool with `PoolV2::Spawn`, then `Init` it.
class Bullet : public BasePoolElement {
public:
    /// `onEnd` is called once, with the point where the bullet ends.
    void Init(Teams team, IActor* target, float dmg, const Weapon& weapon = {}, std::function<void(Vec3)> onEnd = {});

    Ref<Car> BulletFromCar; ///< the attacker, if a car fired it

    float Dmg = 100;
    float LifeTime = 10;          // seconds
    float SpeedAcseleration = 10; // units per physics step
    bool AvtoTargeting = false;
    float RotateSpeed = 10;    // degrees per physics step
    float TimeToRotate = 0.2f; // seconds before it starts homing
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
    /// Returns true if the bullet ended.
    bool CheckCollision();
    /// Returns true if the bullet hit an opponent or something breakable.
    bool Hit(Collider& other, Vec3 point);
    bool IsOwnDrone(const Collider& other) const; // bullets pass through drones of their own team
    void ShowImpact(Vec3 point);
    void Boom(Vec3 point);
    void Explode();
    void ShowExplosion(Vec3 point);
    void Deactivate();

    Teams _team{};
    Weapon _weapon; // the weapon that fired it
    Ref<IActor> Target;
    std::function<void(Vec3)> _onEnd;
    Vec3 _lastPosition;
    int _steps = 0; // physics steps since it was fired
};
