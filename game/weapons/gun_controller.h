#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cars.h"
#include "game/contracts/pool_keys.h"

class Bullet;
class Car;

/// Shoots at its target while that is near enough. It never measures the distance: whoever aims it keeps that up to date.
class Gun_Controller : public Component {
public:
    void Init(Teams team);
    void Init(Teams team, Pool::BulletType bulletType, float shootRate, float damage, float shootingRadius,
              std::function<void(Vec3)> onBulletEnd = {});
    void Activate(bool activate);
    void SetTarget(IActor* target, float dist);
    /// Once, whatever its target does.
    void Shoot();
    const Transform& Muzzle() const { return GNRpoint ? *GNRpoint : GetTransform(); }

    Event<> onAim; ///< it shoots after `freezTimeBeforeShoot`

    Ref<Car> BulletFromCar; ///< the attacker, if its car is named
    Weapon weapon;          ///< what it is part of

    Pool::BulletType BulletType = Pool::BulletType::bulletType1;
    float freezTimeBeforeShoot = 0; // seconds between the decision and the shot
    float ShootingRate_Sec = 1;     // between volleys
    float ShootingRadius = 5;
    float Damage = 0;
    int BulletsNum = 1, BulletsRotate = 0; // bullets a shot, fanned out by so many degrees
    int LineBullets = 0;                   // shots a volley; 0 is one
    float TimeInLineToNext = 0;
    float ReloadAnimation_Sec = 0; // before the next volley; 0: none
    bool OnceAnimShoot = false;    // one movement a volley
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
