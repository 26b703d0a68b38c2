#pragma once

#include "engine/physics/body.h"
#include "game/contracts/cars.h"
#include "game/contracts/kinds.h"
#include "game/foundation/actor_component.h"

class Animator;
class Car_EatTrigger;
class Car_OnGroundTrigger;
class Car_Player_TurboBite;
class Car_WheelsArt_Controller;
class Car_WheelTrails_v2;
class Gun_RotatePlatform;
class ParticleEffect;

/// How a car is built: all that its template says. Speeds are squared units a second, angles degrees.
class CarBuild : public ActorComponent {
public:
    // Its parts; any may be missing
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

    // Who it is, and whom it hunts
    ActorType _currentActorType{};
    std::vector<ActorType> _targetsTypes;
    AbstractDrive::Type _driveType = AbstractDrive::Type::none;
    float _radiusCarBody = 0.5f;

    // What it can take, and what its teeth do
    float HP_StartPoints = 100;
    bool IsImmortal = false;
    std::vector<Contracts::Car::DamageType> immunityDamageType;
    float ShokerPercent = 100; ///< how much of a shock reaches it
    float EatDmgPerFrame = 1;  ///< with each bite

    // Driving
    float MaxSpeed = 100, SpeedAcseleration = 20;
    float Turn_Speed = 2; ///< degrees a step
    bool Turn_Smooth = false;
    float Turn_SmoothSpeed = 0.05f; ///< share of the turn that comes with each step
    bool DriftSlowelly = false;     ///< bends cost it speed, so much a step, down to a least one
    float DriftSlowelly_SpeedMin = 10, DriftSlowelly_SpeedToSlow = 1;

    // Keeping upright: rolls between these angles are undone, and who lies on the side for so many steps is thrown back
    bool StabilizeRotate = true;
    float StartAngelToStabilize = 5, MaxAngelToStabilize = 50, StabilizeMultiplier = 1;
    bool TurnOn = true;
    int TurnOn_TimeTo = 100;
    float TurnOn_Force = 20, _forceDelRot = 2.5f;

    // Looks of driving
    bool WheelTurn_ON = false;                             ///< its front wheels steer
    float WheelTurn_MaxAngle = 30, WheelTurn_Speed = 0.1f; ///< degrees; share of them a step
    float Trail_Angle = 20, Trail_EndTime = 30, Trail_MinSpeed = 10;

    // What is left of it
    Ref<SceneObject> Scraps_Container;
    std::vector<Ref<SceneObject>> Scraps_ListOff; ///< what the scraps replace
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
