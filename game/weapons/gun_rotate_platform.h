#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cars.h"
#include "game/data/player_models.h"
#include "game/weapons/gun_controller.h"

/// Carries guns, looks for the nearest opponent and turns towards it: the platform about its upright axis, the barrel up and
/// down. On enemies it knows the level's player alone. On the player's car it is also the basket for what he carries.
class Gun_RotatePlatform : public Component {
public:
    struct ConnectorClass {
        int Slot_ID = 0;
        Ref<Transform> Connector;
        Ref<Gun_Controller> Gun;
        FIELDS(Slot_ID, Connector, Gun)
    };

    void Init(Teams team);
    void GenerateGuns(Car& car); ///< told who carries it
    /// Mounts the turrets of these slots; a second later on the garage's screen of slots.
    void ReInit(const EquipmentSlots& turretsSlots, Teams team);
    Gun_Controller* CreateGun(Transform& connector, int id, int tier);
    /// Starts the radar if it has guns, and lets it turn.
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
    Ref<Transform> pointForCanister; ///< or whatever else lies in the basket
    Ref<Transform> RotatePlatform, RotateBarrel;
    Ref<Transform> RotateBarrel_Point; ///< what is aimed; without it the muzzle of the first gun
    float RotateSpeed_Platform = 2;    // degrees a step
    float RotatePlatform_Sector = 0;   // 0 never turns, 1 turns freely, between: sine of half the angle on each side
    bool Rotate_PredictionTarget = true;
    float Rotate_PredictionMultiplier = 2;
    float RotateSpeed_Barrel = 1, RotateBarrel_Sector = 0.1f; // the sector as above
    float Radar_TimeToNextCheck = 0.5f, Radar_Radius = 20;
    float RotateToNormal_TimeToRotate = 3; // seconds without a target; 0: it never turns back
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
    void SetAnimator(bool isOn, bool isBasket);

    Ref<Animator> ShowAnimator;
    Teams _team{};
    Ref<Car> _thisGunOnCar;
    bool _initing = false, _haveGun = false, _isBasket = false;
    float _distToCurrentTaget = 0, _restTime = 0; // seconds without a target
    Vec3 _lastTargetPossition;
    int _lastTarget = 0;
    RoutineHandle _radar, _mounting;
};
