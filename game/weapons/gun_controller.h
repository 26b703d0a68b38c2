#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"

class Bullet;
class Car;

/// Shoots at its target while that is in range. Doesn't measure the distance: the caller has to keep it up to date with `SetTarget`.
class Gun_Controller : public Component {
public:
    void Init(Teams team);
    void Init(Teams team, Pool::BulletType bulletType, float shootRate, float damage, float shootingRadius,
              std::function<void(Vec3)> onBulletEnd = {});
    void Activate(bool activate);
    void SetTarget(IActor* target, float dist);
    /// Fires one shot, with or without a target.
    void Shoot();
    const Transform& Muzzle() const { return GNRpoint ? *GNRpoint : GetTransform(); }

    Event<> onAim; ///< fires `freezTimeBeforeShoot` seconds before the first shot of a volley

    Ref<Car> BulletFromCar; ///< the car that bullets report as their attacker; may be null
    Weapon weapon;          ///< credited with the damage

    Pool::BulletType BulletType = Pool::BulletType::bulletType1;
    float freezTimeBeforeShoot = 0; // seconds from `onAim` to the first shot
    float ShootingRate_Sec = 1;     // seconds between volleys
    float ShootingRadius = 5;
    float Damage = 0;
    int BulletsNum = 1, BulletsRotate = 0; // bullets per shot, and degrees between them
    int LineBullets = 0;                   // shots per volley; 0 means 1
    float TimeInLineToNext = 0;
    float ReloadAnimation_Sec = 0; // seconds before the next volley at which the reload animation starts; 0: no animation
    bool OnceAnimShoot = false;    // one animation per volley instead of one per shot
    std::string referenceSound, soundReload;

    FIELDS_OF(Component, ShootAnimator, GNRpoint, BulletType, freezTimeBeforeShoot, ShootingRate_Sec, ShootingRadius, Damage, BulletsNum,
              BulletsRotate, LineBullets, TimeInLineToNext, ReloadAnimation_Sec, OnceAnimShoot, referenceSound, soundReload)
    METHODS_OF(Component, Shoot)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Routine Work();
    Routine ShowReload();
    bool IsReady() const;

    Ref<Animator> ShootAnimator;
    Ref<Transform> GNRpoint;
    Teams _team{};
    std::function<void(Vec3)> _onBulletEnd;
    Ref<IActor> _target;
    float _distToTarget = 0;
    bool _activate = false;
    RoutineHandle _shoot_Corutine;
};
