#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cars.h"
#include "game/data/player_models.h"
#include "game/weapons/gun_controller.h"

/// Carries guns, finds the nearest opponent and turns toward it: the platform turns sideways, the barrel up and down. On enemies it
/// targets only the player. On the player's car it is also the basket for the object that the car carries.
class Gun_RotatePlatform : public Component {
public:
    struct ConnectorClass {
        int Slot_ID = 0;
        Ref<Transform> Connector;
        Ref<Gun_Controller> Gun;
        FIELDS(Slot_ID, Connector, Gun)
    };

    void Init(Teams team);
    void GenerateGuns(Car& car); ///< only stores the car that carries this platform
    /// Mounts the turrets in these slots. While the garage shows its slots, this happens one second later.
    void ReInit(const EquipmentSlots& turretsSlots, Teams team);
    Gun_Controller* CreateGun(Transform& connector, int id, int tier);
    /// Starts the search for targets and the turning, if any gun is mounted.
    void Refresh();
    void RunCheckTarget();
    void StopCheckTarget();
    void ActivateGuns(bool activate);
    void SetDamage(float damage);
    bool IsGunEquiped() const;
    void SetEnemyIsHaveGun(bool have) { _haveGun = have; }
    void Show();
    void ShowBasket();
    void HideBasket();
    void StatePossZero();

    Ref<IActor> Target;
    bool IsRunnedCheckTarget = false;

    std::vector<ConnectorClass> Guns;
    Ref<Transform> pointForCanister; ///< parent of whatever is in the basket
    Ref<Transform> RotatePlatform, RotateBarrel;
    Ref<Transform> RotateBarrel_Point; ///< the point that is aimed at the target; if null, the muzzle of the first gun
    float RotateSpeed_Platform = 2;    // degrees per physics step
    float RotatePlatform_Sector = 0;   // 0: fixed, 1: turns freely; otherwise the sine of half the angle that it can turn to either side
    bool Rotate_PredictionTarget = true;
    float Rotate_PredictionMultiplier = 2;
    float RotateSpeed_Barrel = 1, RotateBarrel_Sector = 0.1f; // speed and sector of the barrel, in the same units as the platform's
    float Radar_TimeToNextCheck = 0.5f, Radar_Radius = 20;
    float RotateToNormal_TimeToRotate = 3; // seconds without a target before it turns back; 0: never
    bool GunOnEnemy = false;

    FIELDS_OF(Component, Guns, pointForCanister, ShowAnimator, RotatePlatform, RotateSpeed_Platform, RotatePlatform_Sector, Rotate_PredictionTarget,
              Rotate_PredictionMultiplier, RotateBarrel, RotateBarrel_Point, RotateSpeed_Barrel, RotateBarrel_Sector, Radar_TimeToNextCheck,
              Radar_Radius, RotateToNormal_TimeToRotate, GunOnEnemy)

protected:
    void OnEnabled() override;
    void OnStep() override;
    void OnDisabled() override;

private:
    void Init();
    void ReInitGuns(const EquipmentSlots& turretsSlots);
    Routine ReInitLater(EquipmentSlots turretsSlots);
    Routine CheckTarget();
    void StartOnEnemy();
    Routine CheckPlayer();
    Routine ActivateLater();
    void Aim(IActor* target, float distance);
    Vec3 FindAim();
    void TurnPlatform(Vec3 aim);
    void TurnBarrel(Vec3 aim);
    void TurnBack();
    const Transform& Muzzle() const;
    void SetAnimator(bool showsGuns, bool showsBasket);

    Ref<Animator> ShowAnimator;
    Teams _team{};
    Ref<Car> _thisGunOnCar;
    bool _initing = false, _haveGun = false, _isBasket = false;
    float _distToCurrentTaget = 0, _restTime = 0; // `_restTime`: seconds without a target
    Vec3 _lastTargetPossition;
    int _lastTarget = 0;
    RoutineHandle _radar, _mounting;
};
