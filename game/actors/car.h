#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/contact.h"
#include "game/actors/car_presentation.h"
#include "game/actors/car_triggers.h"
#include "game/contracts/cars.h"
#include "game/contracts/items.h"

#include <unordered_set>

class Car_Player_TurboBite;
class Gun_RotatePlatform;

/// Every vehicle of a level. Its drive controller asks, physics moves it: a push along its nose, a turn about its own up axis,
/// and whatever else pushes. Speeds and limits are squared.
class Car : public Component,
            public virtual ICarMovable,
            public virtual IActor,
            public virtual ICar,
            public virtual IReviveble,
            public virtual IDecelerable,
            public virtual IShockable,
            public virtual IFlamable {
public:
    using DamageType = Contracts::Car::DamageType;
    using EquipmentType = Contracts::AbstractEquipment::EquipmentType;

    Car();

    // Set up by whoever puts it into the level
    virtual void Init();
    virtual void TryInitsGuns();
    void SetTeam(Teams team) override { _team = team; }
    void SetDriveController(std::shared_ptr<AbstractDrive> drive) override;
    void RunDrive();
    AbstractDrive& Drive() const { return *_abstractDrive; }
    const std::type_info& DriveType() const override;

    // ICarMovable
    float MaxSpeedStat() const override { return currentMaxSpeed; }
    bool CanGo() const override { return _canGo; }
    void SetCanGo(bool can) override { _canGo = can; }
    bool CanTurn() const override { return _canTurn; }
    void SetCanTurn(bool can) override { _canTurn = can; }
    bool OnGround() const override { return _onGround; }
    bool OnGroundOnCar() const override { return _onGround_OnCar; }
    void SetTurnLeft(bool turn) override { turnLeft = turn; }
    void SetTurnRight(bool turn) override { turnRight = turn; }
    void MoveForward() override;
    void MoveBack() override {}
    void Stop() override;

    // IActor
    Event<IActor*, DamageType, float>& onTakeDamage() override { return _onTakeDamage; }
    Event<IActor&>& onDead() override { return _onDead; }
    Event<IReviveble&>& onRevived() override { return _onRevived; }
    /// The attacker and what killed, after damage; not for falls.
    Event<IActor*, DamageType> onKilledByTakeDamage;
    Teams Team() const override { return _team; }
    ActorType CurrentActorType() const override { return _currentActorType; }
    Bounds PhysicGlobalWorldBounds() const override;
    Body* Rigidbody() const override { return Body_RB.Get(); }
    bool IsDeath() const override { return _isDeath; }
    bool IsActive() const override { return _isActive && Object().IsActive(); }
    float RadiusBody() const override { return _radiusCarBody; }
    float CurrentHP() const override { return HP_CurrentPoints; }
    float MaxHP() const override { return HP_StartPoints; }
    int GetGameObjectInstanceID() const override { return Object().Id(); }
    Vec3 Position() const override { return GetTransform().Position(); }
    Vec3 Forward() const override { return GetTransform().Forward(); }
    Quat Rotation() const override { return GetTransform().Rotation(); }
    void SetPosition(Vec3 position) override { GetTransform().SetPosition(position); }
    void SetForward(Vec3 forward) override { GetTransform().SetRotation(Quat::Look(forward)); }
    void SetRotation(const Quat& rotation) override { GetTransform().SetRotation(rotation); }
    void TakeDamage(IActor* attacker, DamageType type, float damage, const OnKill& onKill = {}) override;
    /// Itself, and what it pulls.
    virtual void ListActors(ActorList& actors) { actors.push_back(this); }

    // Life and death
    virtual void EatAction(IActor& actor);
    virtual void CreditKill(IActor&, EquipmentType) {}
    virtual void Kill();
    virtual void KillCompletely();
    void Revive() override;
    /// The level is over: nothing bites or shoots any more.
    virtual void SetEndGame();
    void Flame(float time, float dmg, Pool::GFXs flame, const OnKill& onKill = {}) override;
    void StopFlame();
    void Shock(float sec, float dmg, const OnKill& onKill = {}) override;
    /// Open turbo jaws ward it off.
    virtual void ShockEnemy(float sec, float dmg, const OnKill& onKill = {});
    void EndShokerEffect();
    bool IsShocked() const { return shocked; }

    // Slower for a while; a second slowdown waits for the end of the first.
    void DoDeceleration(float deltaSpeed) override;
    void DoDeceleration(float time, float deltaSpeed);
    void DoDecelerationByPerc(float percent);
    void DisableDeceleration() override;
    bool IsDecelerating() const { return _isDecelerating; }
    /// For so many seconds it doesn't keep itself from rolling, and doesn't turn itself over again.
    void LoseBalance(float noStabilize, float noTurnOn);
    virtual void SetSpeedGadget(float percent);
    void SetCurrentMaxSpeed(float maxSpeed) { currentMaxSpeed = maxSpeed; }
    virtual void CollectObject(Contracts::CollectibleObject::Types, float) {}

    void StopPlayingBiteScraps() { PlayBiteScraps(false); }
    float DistToTarget() const { return _abstractDrive->DistToTarget; }
    AbstractDrive::Type DriveTypeEnum() const { return _driveType; }
    const std::vector<ActorType>& TargetsTypes() const { return _targetsTypes; }
    Transform& PointDropResourcesOrSelf() const { return PointDropResources ? *PointDropResources : GetTransform(); }
    float CurrentSqrSpeed() const { return currentSpeed; }

    bool IsThisPlayer = false; ///< in the arena, where others drive such cars, too
    bool isOnDisplay = false;  ///< it only stands there to be looked at; set before it lives
    Ref<SceneObject> basket;   ///< what it carries on its roof
    bool onGround() const { return _onGround; }
    void SetOnGround(bool ground) { _onGround = ground; }

    // Authored
    Ref<Car_OnGroundTrigger> OnGroundTrigger;
    Ref<Car_EatTrigger> EatTrigger;
    Ref<Animator> EatAnimator;
    Ref<Car_Player_TurboBite> TurboBite;
    Ref<Car_WheelsArt_Controller> WheelsArt;
    Ref<Car_WheelTrails_v2> Trails_V2;
    Ref<Body> Body_RB;
    Ref<Collider> _physicCollider;
    Ref<Transform> MassPoint, PointDropResources, FlameConnector, BodyTilt_Transform, WheelTurn_Wheel1, WheelTurn_Wheel2;
    Ref<Gun_RotatePlatform> TopGunPlatform, ConstructGunPlatform;
    Ref<SceneObject> Scraps_Container;
    std::vector<Ref<SceneObject>> Scraps_ListOff;
    Ref<ParticleEffect> BiteScrapsParticleSystem;
    Pool::Exp Explosion_effect{};
    ActorType _currentActorType{};
    std::vector<ActorType> _targetsTypes;
    AbstractDrive::Type _driveType = AbstractDrive::Type::none;
    float _radiusCarBody = 0.5f;
    int ResourcesCounter_Min = 1, ResourcesCounter_Max = 1;
    float HP_StartPoints = 100;
    bool IsImmortal = false;
    std::vector<DamageType> immunityDamageType;
    float MaxSpeed = 100, SpeedAcseleration = 20, EatDmgPerFrame = 1, ShokerPercent = 100;
    float Turn_Speed = 2;
    bool Turn_Smooth = false;
    float Turn_SmoothSpeed = 0.05f;
    bool DriftSlowelly = false;
    float DriftSlowelly_SpeedMin = 10, DriftSlowelly_SpeedToSlow = 1;
    bool StabilizeRotate = true;
    float StartAngelToStabilize = 5, MaxAngelToStabilize = 50, StabilizeMultiplier = 1;
    bool BodyTilt_ON = false;
    float BodyTilt_MaxAngle = 30, BodyTilt_Speed = 0.1f;
    bool WheelTurn_ON = false;
    float WheelTurn_MaxAngle = 30, WheelTurn_Speed = 0.1f;
    float Trail_Angle = 20, Trail_EndTime = 30, Trail_MinSpeed = 10;
    bool TurnOn = true;
    int TurnOn_TimeTo = 100; // steps
    float TurnOn_Force = 20, _forceDelRot = 2.5f;
    float Scraps_Force = 2000, Scraps_Radius = 4;

    FIELDS_OF(Component, OnGroundTrigger, EatTrigger, EatAnimator, TurboBite, WheelsArt, Trails_V2, Body_RB, _physicCollider, MassPoint,
              PointDropResources, FlameConnector, BodyTilt_Transform, WheelTurn_Wheel1, WheelTurn_Wheel2, TopGunPlatform, ConstructGunPlatform,
              Scraps_Container, Scraps_ListOff, BiteScrapsParticleSystem, Explosion_effect, _team, _currentActorType, _targetsTypes, _driveType,
              _radiusCarBody, ResourcesCounter_Min, ResourcesCounter_Max, HP_StartPoints, IsImmortal, immunityDamageType, MaxSpeed, SpeedAcseleration,
              EatDmgPerFrame, ShokerPercent, Turn_Speed, Turn_Smooth, Turn_SmoothSpeed, DriftSlowelly, DriftSlowelly_SpeedMin,
              DriftSlowelly_SpeedToSlow, StabilizeRotate, StartAngelToStabilize, MaxAngelToStabilize, StabilizeMultiplier, BodyTilt_ON,
              BodyTilt_MaxAngle, BodyTilt_Speed, WheelTurn_ON, WheelTurn_MaxAngle, WheelTurn_Speed, Trail_Angle, Trail_EndTime, Trail_MinSpeed,
              TurnOn, TurnOn_TimeTo, TurnOn_Force, _forceDelRot, Scraps_Force, Scraps_Radius)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnStep() override;
    void OnFrame() override;
    void OnDisabled() override;

    /// Decides whether damage counts, and takes it.
    virtual bool GetDmgByType(DamageType type, float damage, Car* attackerCar);
    virtual void OnGroundCollison(bool ground) { _onGround = ground; }
    /// Sets it back on its wheels. True when it lay.
    virtual bool OnTurnOn();
    void PlayBiteScraps(bool play);

    float HP_CurrentPoints = 100;
    float currentMaxSpeed = 10, currentSpeed = 0;
    bool turnLeft = false, turnRight = false, goBack = false;
    float turn_SmoothCounter = 0;
    bool _isActive = false, _isDeath = false, shocked = false;
    DamageType _lastDamageTypeToDeath{};

    void ActivateGuns(bool activate);

private:
    void Steer();
    void StabilizeRoll();
    static void Glide(float& counter, float speed, bool left, bool right);
    void Tilt();
    void TurnWheels();
    Routine Burn(float time, float dmg, Pool::GFXs flame, OnKill onKill);
    Routine BeShocked(float sec, float dmg, OnKill onKill);
    Routine FallApart();
    Routine EndDeceleration(float time);
    static void EndEffect(Ref<Car_OnCar_Effect>& effect);

    Teams _team{};
    std::shared_ptr<AbstractDrive> _abstractDrive;
    std::vector<Car_Scrap*> Scraps() const;
    bool _canGo = true, _canTurn = true, _onGround = false, _onGround_OnCar = false;
    float _bodyTiltCounter = 0, _wheelTurn_Counter = 0, _wheelSpin = 0;
    float _noStabilize = 0, _noTurnOn = 0; // seconds left
    bool _isDecelerating = false;
    float _multiplyDeceleration = 1;
    int _layerOnInit = -1;
    float _biteScrapsTime = -1; // since the last hit; negative: not playing
    Ref<Car_OnCar_Effect> _flameEffect, _shokerEffect;
    RoutineHandle _burning, _shock;
    Event<IActor*, DamageType, float> _onTakeDamage;
    Event<IActor&> _onDead;
    Event<IReviveble&> _onRevived;
};
