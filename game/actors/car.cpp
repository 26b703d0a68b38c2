#include "game/actors/car.h"

#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/scene/time.h"
#include "game/actors/car_scrap.h"
#include "game/actors/car_triggers.h"
#include "game/actors/car_wheels.h"
#include "game/actors/turbo_bite.h"
#include "game/contracts/game_states.h"
#include "game/data/config/game_constants.h"
#include "game/shell/game.h"
#include "game/weapons/gun_rotate_platform.h"

INTERFACE(Car)
INTERFACE(ICarMovable)
INTERFACE(IReviveble)

Car::Car() { SetDriveController(std::make_shared<DriveDontDoAnyThink>()); }

std::vector<Car_Scrap*> Car::Scraps() const { return Scraps_Container ? Scraps_Container->GetAllInChildren<Car_Scrap>() : std::vector<Car_Scrap*>(); }

void Car::OnCreated() {
    for (Car_Scrap* scrap : Scraps()) scrap->Init();
}

void Car::OnEnabled() {
    if (_layerOnInit < 0) _layerOnInit = Object().Layer();
    else Object().SetLayer(_layerOnInit);
    if (Body_RB) Body_RB->SetFreezeRotation(false, false, false);
    _isActive = true;
    shocked = false;
    DisableDeceleration();
    PlayBiteScraps(false);
    if (isOnDisplay) return;
    if (EatTrigger) EatTrigger->Activate(true);
    if (TopGunPlatform) TopGunPlatform->GenerateGuns(*this);
    PutTogether();
    _isDeath = false;
    _lastDamageTypeToDeath = {};
}

void Car::Init() {
    _isDeath = false;
    _isActive = true;
    currentMaxSpeed = MaxSpeed;
    HP_CurrentPoints = HP_StartPoints;
    if (EatTrigger)
        EatTrigger->Init({_team, _currentActorType, [this](IActor& victim) { EatAction(victim); }, EatDmgPerFrame, EatAnimator, TurboBite});
    TryInitsGuns();
}

void Car::TryInitsGuns() {
    for (const auto& platform : {TopGunPlatform, ConstructGunPlatform})
        if (platform) platform->Init(_team);
}
void Car::ActivateGuns(bool activate) {
    for (const auto& platform : {TopGunPlatform, ConstructGunPlatform})
        if (platform) platform->ActivateGuns(activate);
}

void Car::OnFirstFrame() {
    if (isOnDisplay || Game::CurrentState() == Game::GameState::TestRoom) return;
    if (MassPoint && Body_RB) Body_RB->SetCenterOfMass(GetTransform().InverseTransformPoint(MassPoint->Position()));
    const auto turnUpright = [this] {
        if (_noTurnOn > 0) return false;
        OnTurnOn();
        return true;
    };
    if (OnGroundTrigger)
        OnGroundTrigger->Init([this](bool ground) { OnGroundCollison(ground); }, [this](bool onCar) { _onGround_OnCar = onCar; },
                              TurnOn ? std::function<bool()>(turnUpright) : nullptr, TurnOn_TimeTo);
    if (Trails_V2) Trails_V2->Init(*this, Trail_Angle, Trail_EndTime, Trail_MinSpeed);
    _abstractDrive->Run();
}

void Car::OnDisabled() {
    _isActive = false;
    _noStabilize = _noTurnOn = 0;
    if (Body_RB && !Body_RB->IsKinematic()) {
        Body_RB->SetVelocity({});
        Body_RB->SetAngularVelocity({});
    }
    StopFlame();
    EndEffect(_shokerEffect);
    shocked = false;
}

void Car::SetDriveController(std::shared_ptr<AbstractDrive> drive) {
    if (_abstractDrive) _abstractDrive->Stop();
    _abstractDrive = std::move(drive);
    _abstractDrive->SetCarMovable(this);
}
void Car::RunDrive() { _abstractDrive->Run(); }
const std::type_info& Car::DriveType() const {
    const AbstractDrive& drive = *_abstractDrive;
    return typeid(drive);
}

void Car::MoveForward() {
    _canGo = true;
    goBack = false;
}
void Car::Stop() { turnLeft = turnRight = _canGo = false; }

void Car::OnStep() {
    if (isOnDisplay) return;
    if (_isDeath || !_isActive || !Body_RB) return;
    const auto drive = _abstractDrive; // keeps the drive alive, since it may replace itself
    drive->LogicEveryFrame();
    Steer();
    currentSpeed = Body_RB->Velocity().SqrLength();
    if (_canGo && _onGround && !goBack && currentSpeed < currentMaxSpeed * _multiplyDeceleration)
        Body_RB->AddForce(Forward() * (SpeedAcseleration * _multiplyDeceleration / (_onGround_OnCar ? 5 : 1)), ForceMode::Acceleration);
    KeepSpeedInJump();
    if (WheelsArt) WheelsArt->SetRotate(MaxSpeed > 0 ? currentSpeed / MaxSpeed : 0, goBack);
    _noStabilize -= Time::Delta();
    _noTurnOn -= Time::Delta();
    if (StabilizeRotate && _noStabilize <= 0) StabilizeRoll();
    if (WheelTurn_ON && WheelsArt) TurnWheels();
}

void Car::Steer() {
    if (turnLeft == turnRight) {
        if (DriftSlowelly) currentMaxSpeed = MaxSpeed;
        if (Turn_Smooth) turn_SmoothCounter = 0;
        return;
    }
    if (DriftSlowelly && currentMaxSpeed > DriftSlowelly_SpeedMin) currentMaxSpeed -= DriftSlowelly_SpeedToSlow;
    float speed = Turn_Speed;
    if (Turn_Smooth) {
        if (turn_SmoothCounter < 1) turn_SmoothCounter += Turn_SmoothSpeed;
        speed *= turn_SmoothCounter;
    }
    const bool isHeld = _onGround && currentSpeed < 4;                   // stuck at a wall or in a corner
    if (isHeld && _currentActorType == ActorType::Player) speed *= 2.4f; // helps the player's car turn away from obstacles
    const float degrees = Time::Delta() * speed * (turnLeft ? -1 : 1) * 50;
    GetTransform().SetRotation(Rotation() * Quat::Euler(0, degrees, 0)); // about the car's own up axis, or it would get stuck on slopes
    // Cancel rotation against the steering, such as from an obstacle at the nose. Fast rotation comes from being rammed and is kept,
    // unless the car is stuck.
    const Vec3 spin = Body_RB->AngularVelocity(), up = GetTransform().Up();
    const float turning = Dot(spin, up); // radians per second
    if (_onGround && turning * degrees < 0 && (isHeld || std::abs(turning) < 3)) Body_RB->SetAngularVelocity(spin - up * turning);
}

/// Makes up for most of the drag after a ramp: drag is meant for driving, and would all but stop the car in the air. A car that is thrown
/// into the air, or hit there, is slowed down in full.
void Car::KeepSpeedInJump() {
    constexpr float Hit = 2; // units per second; nothing else changes the velocity this much within a step
    const Vec3 velocity = Body_RB->Velocity(), change = velocity - std::exchange(_lastVelocity, velocity);
    if (_onGround) {
        const bool isThrown = velocity.y > velocity.Flat().Length() * 0.4f || Dot(velocity, Forward()) < 0; // steeper than any ramp, or backward
        _isJumping = Position().y > 0.5f && !_onGround_OnCar && !isThrown;
    } else {
        _isJumping = _isJumping && change.Length() < Hit;
        if (_isJumping) Body_RB->AddForce(velocity * (Body_RB->Drag() * 0.8f), ForceMode::Acceleration);
    }
}

void Car::StabilizeRoll() {
    const float multiplier = std::max(1.0f, StabilizeMultiplier);
    Vec3 angles = GetTransform().EulerAngles();
    const float roll = angles.z < 0 ? angles.z + 360 : angles.z;
    if (roll > StartAngelToStabilize && roll < MaxAngelToStabilize) angles.z = roll - roll / multiplier;
    else if (roll >= 360 - MaxAngelToStabilize && roll < 360 - StartAngelToStabilize) angles.z = roll + (360 - roll) / multiplier;
    else return;
    GetTransform().SetEulerAngles(angles);
}

void Car::TurnWheels() {
    const float aim = turnLeft == turnRight ? 0 : turnLeft ? -1 : 1;
    _wheelTurn_Counter += std::clamp(aim - _wheelTurn_Counter, -WheelTurn_Speed, WheelTurn_Speed);
    WheelsArt->SetTargetRotateTurn(_wheelTurn_Counter * WheelTurn_MaxAngle);
}

void Car::LoseBalance(float noStabilize, float noTurnOn) {
    if (_noStabilize <= 0) _noStabilize = noStabilize;
    if (_noTurnOn <= 0) _noTurnOn = noTurnOn;
}
namespace {
/// Rotates a car back onto its wheels while it is in the air. Sets the rotation directly, so obstacles can't stop it.
Routine TurnUpright(Ref<Car> car) {
    for (float time = 0; time < 0.6f && car; co_await NextFrame()) {
        time += Time::Delta();
        Transform& body = car->GetTransform();
        const Vec3 forward = body.Forward(), ahead = forward.Flat() - body.Up().Flat() * forward.y;
        if (ahead.SqrLength() < 0.001f) continue;
        body.SetRotation(Slerp(body.Rotation(), Quat::Look(ahead.Normalized()), Clamp01(9 * Time::Delta())));
    }
}
}
Routine Car::StayOnWheels() {
    constexpr float Toppled = 0.8f; // leans by more than 37 degrees
    for (; !_isDeath && Body_RB && !Body_RB->IsKinematic(); co_await NextFrame())
        if (GetTransform().Up().y < Toppled) co_await Start(TurnUpright(this));
}
bool Car::OnTurnOn() {
    if (!TurnOn || _isDeath) return false;
    const Vec3 up = GetTransform().Up();
    const bool isUpright = up.y > 0.8f;
    if (isUpright && std::abs(Body_RB->Velocity().y) > 1) return false; // in a long jump, not stuck
    const float force = TurnOn_Force * Body_RB->Mass();
    // If the car is upright, it is stuck on top of something. Push it forward, too, so that it doesn't land there again.
    Body_RB->AddForce((Vec3::Up() + (isUpright ? Forward().Flat() * 0.6f : Vec3())) * force, ForceMode::Acceleration);
    // Turn the car back onto its wheels the shortest way. The further it has tipped over, the stronger the torque.
    const Vec3 axis = Cross(up, Vec3::Up());
    const float quarters = std::acos(std::clamp(up.y, -1.0f, 1.0f)) * RadToDeg / 90;
    Body_RB->AddTorque((axis.SqrLength() > 0.01f ? axis.Normalized() : Forward()) * (force / _forceDelRot * quarters), ForceMode::Acceleration);
    if (quarters <= 0.4f) return false;
    Start(TurnUpright(this));
    return true;
}

/// Makes a car slide off when it is on top of another one. Also pushes the player's car and another one apart to the side, so that they
/// don't drive through each other: as soon as one climbs the other's sloping nose, or when the player's car and a boss meet head-on.
void Car::OnContactStay(const Contact& contact) {
    constexpr float Slope = 0.35f, Roof = 0.25f; // the contact's upward direction; height above the other car, in units
    constexpr float Slide = 40, Glance = 45;     // accelerations in units per second squared
    if (!Body_RB || !contact.otherCollider.AttachedBody()) return;
    const Car* other = contact.other.Get<Car>();
    if (!other) return;
    const bool isBoss = _currentActorType == ActorType::Boss, meetsBoss = isBoss || other->_currentActorType == ActorType::Boss;
    const bool glances = meetsBoss ? Dot(Forward(), other->Forward()) < -0.3f : std::abs(contact.normal.y) >= Slope;
    const Vec3 offset = Position() - other->Position(), aside = offset.Flat(), right = (isBoss ? *this : *other).GetTransform().Right();
    if (glances && (_currentActorType == ActorType::Player || other->_currentActorType == ActorType::Player))
        Body_RB->AddForce(right.Flat() * (Dot(offset, right) < 0 ? -Glance : Glance), ForceMode::Acceleration);
    if (contact.normal.y < Slope || offset.y < Roof) return;
    Body_RB->AddForce((aside.SqrLength() > 0.01f ? aside.Normalized() : GetTransform().Right()) * Slide, ForceMode::Acceleration);
}

void Car::OnFrame() {
    if (_isDeath || !_isActive) return;
    const float height = Position().y;
    if (height < GameConstants::MinPositionY_ToKillActor || height > GameConstants::MaxPositionY_ToKillActor) {
        const bool isBelow = height < 0;
        Log::Info("Kill zone posY {} {}", isBelow ? "<" : ">",
                  isBelow ? GameConstants::MinPositionY_ToKillActor : GameConstants::MaxPositionY_ToKillActor);
        KillCompletely();
        return;
    }
    if (_biteScrapsTime >= 0 && (_biteScrapsTime += Time::Delta()) > 0.5f) PlayBiteScraps(false);
}

void Car::DoDeceleration(float deltaSpeed) {
    if (_isDecelerating || MaxSpeed <= 0) return;
    _isDecelerating = true;
    const float left = MaxSpeed - deltaSpeed;
    _multiplyDeceleration = (left > 0 ? left : 0.001f) / MaxSpeed;
    if (Body_RB) Body_RB->SetVelocity(Body_RB->Velocity() * _multiplyDeceleration);
}
void Car::DoDeceleration(float time, float deltaSpeed) {
    if (_isDecelerating) return;
    DoDeceleration(deltaSpeed);
    Start(EndDeceleration(time));
}
Routine Car::EndDeceleration(float time) {
    co_await Seconds(time);
    DisableDeceleration();
}
void Car::DoDecelerationByPerc(float factor) {
    _multiplyDeceleration = factor;
    if (Body_RB) Body_RB->SetVelocity(Body_RB->Velocity() * factor);
}
void Car::DisableDeceleration() {
    _isDecelerating = false;
    _multiplyDeceleration = 1;
}
void Car::SetSpeedGadget(float percent) {
    MaxSpeed += MaxSpeed * percent / 100;
    SpeedAcseleration += SpeedAcseleration * percent / 100;
}

Bounds Car::PhysicGlobalWorldBounds() const { return _physicCollider ? _physicCollider->GetBounds() : Bounds{Position(), Position()}; }

void Car::SetEndGame() {
    _isActive = false;
    if (TurboBite) TurboBite->BiteEnemy();
    if (EatTrigger) EatTrigger->Activate(false);
    ActivateGuns(false);
    PlayBiteScraps(false);
    EndEffect(_flameEffect);
    EndEffect(_shokerEffect);
}
