#pragma once

#include "engine/physics/contact.h"
#include "game/actors/car_build.h"
#include "game/contracts/fight.h"

#include <unordered_set>

class Car_OnCar_Effect;
class Car_Scrap;

/// Every vehicle of a level. Its drive controller asks, physics moves it: a push along its nose, a turn about its own up axis,
/// and whatever else pushes. Speeds and limits are squared. What its template says stands in `CarBuild`.
class Car : public CarBuild,
            public virtual ICarMovable,
            public virtual ICar,
            public virtual IReviveble,
            public virtual IDecelerable,
            public virtual IShockable,
            public virtual IFlamable {
public:
    Car();

    // It is set up by whoever puts it into the level, after `SetTeam`
    /// Full of health and with loaded guns; again whenever it comes out of its pool.
    virtual void Init();
    virtual void TryInitsGuns();
    void SetDriveController(std::shared_ptr<AbstractDrive> drive) override;
    void RunDrive();
    bool isOnDisplay = false; ///< it only stands there to be looked at; set before it lives

    // It drives: what its controller asks of it, and sees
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
    /// Faster for good, by so many per cent.
    virtual void SetSpeedGadget(float percent);

    // Others see it
    ActorType CurrentActorType() const override { return _currentActorType; }
    const std::vector<ActorType>& TargetsTypes() const { return _targetsTypes; }
    /// It is on the field, dead or alive, and the level isn't over.
    bool IsActive() const override { return _isActive && Object().IsActive(); }
    void SetPosition(Vec3 position) override { GetTransform().SetPosition(position); }
    void SetForward(Vec3 forward) override { GetTransform().SetRotation(Quat::Look(forward)); }
    void SetRotation(const Quat& rotation) override { GetTransform().SetRotation(rotation); }
    Body* Rigidbody() const override { return Body_RB.Get(); }
    float RadiusBody() const override { return _radiusCarBody; }
    Bounds PhysicGlobalWorldBounds() const override;
    /// Itself, and what it pulls.
    virtual void ListActors(ActorList& actors) { actors.push_back(this); }

    // It eats and collects
    virtual void EatAction(IActor& actor);
    virtual void CollectObject(Contracts::CollectibleObject::Types, float) {}
    Ref<SceneObject> basket; ///< what it carries on its roof

    // It is held up
    /// Its greatest speed sinks by so much, and its speed by the same share. A second slowdown waits for the end of the first.
    void DoDeceleration(float deltaSpeed) override;
    /// The same for so many seconds.
    void DoDeceleration(float time, float deltaSpeed);
    /// Only that share of its speed is left, from 0 to 1, whatever else slows it down.
    void DoDecelerationByPerc(float share);
    void DisableDeceleration() override;
    bool IsDecelerating() const { return _isDecelerating; }
    /// For so many seconds it doesn't keep itself from rolling, and doesn't turn itself over again.
    void LoseBalance(float noStabilize, float noTurnOn);

    // It is hurt, but not by what is in its `immunityDamageType`, while nobody plays or while somebody protects it.
    void TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by = {}) override;
    /// What this car does to that one when it attacks with so much.
    virtual float Attack(const IActor& /*victim*/, float damage) const { return damage; }
    /// Nothing hurts it as long as anybody keeps one of these. Its template may have it `IsImmortal` for good.
    [[nodiscard]] std::shared_ptr<const void> Protect() const { return _protection; }
    float CurrentHP() const override { return HP_CurrentPoints; }
    float MaxHP() const override { return HP_StartPoints; }
    /// Burns for so many seconds, with so much damage a frame.
    void Flame(float time, float dmg, Pool::GFXs flame, const Weapon& by = {}) override;
    void StopFlame();
    /// Can't bite for so many seconds, with so much damage a frame.
    void Shock(float sec, float dmg, const Weapon& by = {}) override;
    /// The same from an enemy: open turbo jaws ward it off.
    virtual void ShockEnemy(float sec, float dmg, const Weapon& by = {});
    void EndShokerEffect();
    bool IsShocked() const { return shocked; }

    // It dies, and may come back
    /// Brakes, then dies: what damage does.
    virtual void Kill();
    /// Dies where it is, at any speed: by a fall, by water, or for good. Falls apart and tells `onDead`.
    virtual void KillCompletely();
    bool IsDeath() const override { return _isDeath; }
    /// However it died.
    Event<IActor&>& onDead() override { return _onDead; }
    Transform& PointDropResourcesOrSelf() const { return PointDropResources ? *PointDropResources : GetTransform(); }
    void Revive() override;
    Event<IReviveble&>& onRevived() override { return _onRevived; }

    /// The level is over: nothing bites or shoots any more.
    virtual void SetEndGame();

    FIELDS_OF(CarBuild)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnStep() override;
    void OnFrame() override;
    void OnContactStay(const Contact& contact) override;
    void OnDisabled() override;

    /// Decides whether damage counts, and takes it.
    virtual bool GetDmgByType(const Hit& hit);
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
    float _wheelTurn_Counter = 0;          // -1 to 1
    float _noStabilize = 0, _noTurnOn = 0; // seconds left
    bool _isDecelerating = false;
    float _multiplyDeceleration = 1;
    int _layerOnInit = -1;
    std::shared_ptr<const void> _protection = std::make_shared<char>(); // shared with whoever protects it
    float _biteScrapsTime = -1;                                         // since the last hit; negative: not playing
    Ref<Car_OnCar_Effect> _flameEffect, _shokerEffect;
    RoutineHandle _burning, _shock;
    Event<IReviveble&> _onRevived;
};
