#pragma once

#include "engine/physics/contact.h"
#include "game/actors/car_settings.h"
#include "game/contracts/fight.h"

#include <unordered_set>

class Car_OnCar_Effect;
class Car_Scrap;

/// Base class of all vehicles in a level. The drive controller gives commands, and physics moves the car: by a force along its nose, a
/// rotation about its own up axis, and collisions. Speeds and speed limits are squared. `CarSettings` holds the values from the template.
class Car : public CarSettings,
            public virtual ICarMovable,
            public virtual ICar,
            public virtual IReviveble,
            public virtual IDecelerable,
            public virtual IShockable,
            public virtual IFlamable {
public:
    Car();

    // Set-up, called after `SetTeam` by the code that puts the car into the level
    /// Restores full health and readies jaws and guns. Called again each time the car is taken from its pool.
    virtual void Init();
    virtual void TryInitsGuns();
    void SetDriveController(std::shared_ptr<AbstractDrive> drive) override;
    void RunDrive();
    bool isOnDisplay = false; ///< only on display, in the garage; set before the car is enabled

    // Driving: the drive controller's commands and queries
    void MoveForward() override;
    void MoveBack() override {}
    void Stop() override;
    void SetTurnLeft(bool turn) override { turnLeft = turn; }
    void SetTurnRight(bool turn) override { turnRight = turn; }
    void SetCanGo(bool can) override { _canGo = can; }
    void SetCanTurn(bool can) override { _canTurn = can; }
    bool CanGo() const override { return _canGo; }
    bool CanTurn() const override { return _canTurn; }
    bool OnGround() const override { return _onGround; }
    bool OnGroundOnCar() const override { return _onGround_OnCar; }
    void SetOnGround(bool ground) { _onGround = ground; }
    float MaxSpeedStat() const override { return currentMaxSpeed; }
    void SetCurrentMaxSpeed(float maxSpeed) { currentMaxSpeed = maxSpeed; }
    float CurrentSqrSpeed() const { return Body_RB->Velocity().SqrLength(); }
    AbstractDrive& Drive() const { return *_abstractDrive; }
    const std::type_info& DriveType() const override;
    AbstractDrive::Type DriveTypeEnum() const { return _driveType; }
    float DistToTarget() const { return _abstractDrive->DistToTarget; }
    /// Permanently raises top speed and acceleration by the given percentage.
    virtual void SetSpeedGadget(float percent);

    // State that other objects can query
    ActorType CurrentActorType() const override { return _currentActorType; }
    const std::vector<ActorType>& TargetsTypes() const { return _targetsTypes; }
    /// True while the car is in play, dead or alive, and the level isn't over.
    bool IsActive() const override { return _isActive && Object().IsActive(); }
    void SetPosition(Vec3 position) override { GetTransform().SetPosition(position); }
    void SetForward(Vec3 forward) override { GetTransform().SetRotation(Quat::Look(forward)); }
    void SetRotation(const Quat& rotation) override { GetTransform().SetRotation(rotation); }
    Body* Rigidbody() const override { return Body_RB.Get(); }
    float RadiusBody() const override { return _radiusCarBody; }
    Bounds PhysicGlobalWorldBounds() const override;
    /// Adds the car and its wagons to `actors`.
    virtual void ListActors(ActorList& actors) { actors.push_back(this); }

    // Eating and collecting
    virtual void EatAction(IActor& actor);
    virtual void CollectObject(Contracts::CollectibleObject::Types, float) {}
    Ref<SceneObject> basket; ///< the object that the car carries on its roof

    // Slowing down and losing balance
    /// Lowers the top speed by `deltaSpeed`, and the current speed in proportion. Ignored while another slowdown lasts.
    void DoDeceleration(float deltaSpeed) override;
    /// Like `DoDeceleration(deltaSpeed)`, but ends after `time` seconds.
    void DoDeceleration(float time, float deltaSpeed);
    /// Multiplies current speed and top speed by `factor`, from 0 to 1, replacing any other slowdown.
    void DoDecelerationByPerc(float factor);
    void DisableDeceleration() override;
    bool IsDecelerating() const { return _isDecelerating; }
    /// Turns off roll stabilization for `noStabilize` seconds and self-righting for `noTurnOn` seconds. Doesn't extend a time that is
    /// already running.
    void LoseBalance(float noStabilize, float noTurnOn);

    // Damage has no effect outside of gameplay, while the car is protected, or if its type is in `immunityDamageType`.
    void TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by = {}) override;
    /// Returns the damage that this car does to `victim` with an attack of `damage`.
    virtual float DamageTo(const IActor& /*victim*/, float damage) const { return damage; }
    /// Makes the car invulnerable for as long as anyone keeps the returned pointer. `IsImmortal` in the template does so permanently.
    [[nodiscard]] std::shared_ptr<const void> Protect() const { return _protection; }
    float CurrentHP() const override { return HP_CurrentPoints; }
    float MaxHP() const override { return HP_StartPoints; }
    /// Sets the car on fire for `time` seconds, with `dmg` damage per frame.
    void Flame(float time, float dmg, Pool::GFXs flame, const Weapon& by = {}) override;
    void StopFlame();
    /// Keeps the car from driving and biting for `sec` seconds, with `dmg` damage per frame.
    void Shock(float sec, float dmg, const Weapon& by = {}) override;
    /// Like `Shock`, but for enemies' weapons: has no effect while the turbo jaws are open.
    virtual void ShockEnemy(float sec, float dmg, const Weapon& by = {});
    void EndShokerEffect();
    bool IsShocked() const { return shocked; }

    // Death and revival
    /// Slows the car down, then kills it. Called when its hit points run out, and in deep water.
    virtual void Kill();
    /// Kills the car immediately, for example after a fall. It falls apart, and `onDead` fires.
    virtual void KillCompletely();
    bool IsDeath() const override { return _isDeath; }
    /// Fires for any cause of death, and again when a rewarded ad for the revival fails.
    Event<IActor&>& onDead() override { return _onDead; }
    Transform& PointDropResourcesOrSelf() const { return PointDropResources ? *PointDropResources : GetTransform(); }
    void Revive() override;
    Event<IReviveble&>& onRevived() override { return _onRevived; }

    /// Called at the end of the level: the car stops biting and shooting.
    virtual void SetEndGame();

    FIELDS_OF(CarSettings)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnStep() override;
    void OnFrame() override;
    void OnContactStay(const Contact& contact) override;
    void OnDisabled() override;

    /// Applies a hit. Returns false if the car is immune to it.
    virtual bool GetDmgByType(const Hit& hit);
    virtual void OnGroundCollison(bool ground) { _onGround = ground; }
    /// Throws the car back onto its wheels. Returns true if it had tipped over.
    virtual bool OnTurnOn();
    /// Puts the car back on its wheels whenever it tips over. Used after the fight, when the ground trigger no longer does it.
    Routine StayOnWheels();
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
    void KeepSpeedInJump();
    void StabilizeRoll();
    void TurnWheels();
    Routine Burn(float time, float dmg, Pool::GFXs flame, Weapon by);
    Routine BeShocked(float sec, float dmg, Weapon by);
    std::vector<Car_Scrap*> Scraps() const;
    Routine FallApart();
    void PutTogether();
    Routine EndDeceleration(float time);
    static void EndEffect(Ref<Car_OnCar_Effect>& effect);

    std::shared_ptr<AbstractDrive> _abstractDrive;
    bool _canGo = true, _canTurn = true, _onGround = false, _onGround_OnCar = false;
    bool _isJumping = false; // has driven off a ramp or bridge, or is about to
    Vec3 _lastVelocity;
    float _wheelTurn_Counter = 0;          // steering of the front wheels, from -1 (left) to 1 (right)
    float _noStabilize = 0, _noTurnOn = 0; // seconds left without roll stabilization, and without self-righting
    bool _isDecelerating = false;
    float _multiplyDeceleration = 1;
    int _layerOnInit = -1;
    std::shared_ptr<const void> _protection = std::make_shared<char>(); // the car is protected while anything else holds this pointer
    float _biteScrapsTime = -1;                                         // seconds since the effect of flying scraps started; negative: not playing
    Ref<Car_OnCar_Effect> _flameEffect, _shokerEffect;
    RoutineHandle _burning, _shock;
    Event<IReviveble&> _onRevived;
};
