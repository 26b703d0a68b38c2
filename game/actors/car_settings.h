#pragma once

#include "engine/physics/body.h"
#include "game/contracts/cars.h"
#include "game/contracts/enum_forwards.h"
#include "game/foundation/actor_component.h"

class Animator;
class Car_EatTrigger;
class Car_OnGroundTrigger;
class Car_Player_TurboBite;
class Car_WheelsArt_Controller;
class Car_WheelTrails_v2;
class Gun_RotatePlatform;
class ParticleEffect;

/// A car's configuration, as set by its template. Speeds are stored as their squares: 100 means 10 units per second. Angles are in
/// degrees.
class CarSettings : public ActorComponent {
public:
    // The car's parts; any may be null
    Ref<Body> Body_RB;
    Ref<Collider> _physicCollider;
    Ref<Car_OnGroundTrigger> OnGroundTrigger;
    Ref<Car_EatTrigger> EatTrigger;
    Ref<Animator> EatAnimator;
    Ref<Car_Player_TurboBite> TurboBite;
    Ref<Car_WheelsArt_Controller> WheelsArt;
    Ref<Car_WheelTrails_v2> Trails_V2;
    Ref<Transform> MassPoint, PointDropResources, FlameConnector;
    Ref<Gun_RotatePlatform> TopGunPlatform, ConstructGunPlatform;

    // Identity and targets
    ActorType _currentActorType{};
    std::vector<ActorType> _targetsTypes;
    AbstractDrive::Type _driveType = AbstractDrive::Type::none;
    float _radiusCarBody = 0.5f;

    // Health and bite damage
    float HP_StartPoints = 100;
    bool IsImmortal = false;
    std::vector<Contracts::Car::DamageType> immunityDamageType;
    float ShokerPercent = 100; ///< percentage of a shock's duration and damage that reaches the car
    float EatDmgPerFrame = 1;  ///< per physics step while biting

    // Driving
    float MaxSpeed = 100, SpeedAcseleration = 20;
    float Turn_Speed = 2; ///< degrees per physics step
    bool Turn_Smooth = false;
    float Turn_SmoothSpeed = 0.05f; ///< fraction of `Turn_Speed` gained in each physics step of a turn
    bool DriftSlowelly = false;     ///< turning lowers the top speed in each physics step, down to a minimum
    float DriftSlowelly_SpeedMin = 10, DriftSlowelly_SpeedToSlow = 1;

    // Staying upright: a roll between `StartAngelToStabilize` and `MaxAngelToStabilize` is corrected, and a car that is off its wheels
    // for too long is thrown back onto them
    bool StabilizeRotate = true;
    float StartAngelToStabilize = 5, MaxAngelToStabilize = 50, StabilizeMultiplier = 1;
    bool TurnOn = true;
    int TurnOn_TimeTo = 100;
    float TurnOn_Force = 20, _forceDelRot = 2.5f;

    // Wheels and tire marks
    bool WheelTurn_ON = false;                             ///< the front wheels visibly steer
    float WheelTurn_MaxAngle = 30, WheelTurn_Speed = 0.1f; ///< degrees; fraction of the full angle per physics step
    float Trail_Angle = 20, Trail_EndTime = 30, Trail_MinSpeed = 10;

    // Scraps, effects and resources that the car leaves behind
    Ref<SceneObject> Scraps_Container;
    std::vector<Ref<SceneObject>> Scraps_ListOff; ///< intact parts, hidden when the scraps appear
    float Scraps_Force = 2000, Scraps_Radius = 4;
    Ref<ParticleEffect> BiteScrapsParticleSystem;
    Pool::Exp Explosion_effect{};
    int ResourcesCounter_Min = 1, ResourcesCounter_Max = 1;

    FIELDS_OF(ActorComponent, OnGroundTrigger, EatTrigger, EatAnimator, TurboBite, WheelsArt, Trails_V2, Body_RB, _physicCollider, MassPoint,
              PointDropResources, FlameConnector, TopGunPlatform, ConstructGunPlatform, Scraps_Container, Scraps_ListOff, BiteScrapsParticleSystem,
              Explosion_effect, _currentActorType, _targetsTypes, _driveType, _radiusCarBody, ResourcesCounter_Min, ResourcesCounter_Max,
              HP_StartPoints, IsImmortal, immunityDamageType, MaxSpeed, SpeedAcseleration, EatDmgPerFrame, ShokerPercent, Turn_Speed, Turn_Smooth,
              Turn_SmoothSpeed, DriftSlowelly, DriftSlowelly_SpeedMin, DriftSlowelly_SpeedToSlow, StabilizeRotate, StartAngelToStabilize,
              MaxAngelToStabilize, StabilizeMultiplier, WheelTurn_ON, WheelTurn_MaxAngle, WheelTurn_Speed, Trail_Angle, Trail_EndTime, Trail_MinSpeed,
              TurnOn, TurnOn_TimeTo, TurnOn_Force, _forceDelRot, Scraps_Force, Scraps_Radius)
};
