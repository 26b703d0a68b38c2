#pragma once

#include "game/contracts/pool_keys.h"
#include "game/weapons/bomb.h"

/// A bomb that throws things when it goes off.
class ThrowingBomb : public Bomb {
public:
    void Boom(bool deactivate) override;

    FIELDS_OF(Bomb)

protected:
    virtual Routine Throw() = 0;

    float _scrapDamage = 0;

private:
    Routine ThrowAll();
};

/// Throws a ring of splinters.
class Frag_Bomb : public ThrowingBomb {
public:
    using Bomb::Init;
    void Init(const Bombs_Config::Upgrade& upgrade) override;

    FIELDS_OF(ThrowingBomb, CountBullets, BulletType, MinAngleX, MaxAngleX, _offsetSpawn)

protected:
    Routine Throw() override;

private:
    int CountBullets = 10;
    Pool::BulletType BulletType{};
    float MinAngleX = 0, MaxAngleX = 40; // degrees upward
    Vec3 _offsetSpawn = {0, 0.1f, 0};
};

/// Throws out small bombs, one per frame.
class Cluster_Bomb : public ThrowingBomb {
public:
    using Bomb::Init;
    void Init(const Bombs_Config::Upgrade& upgrade) override;

    FIELDS_OF(ThrowingBomb, CountSrapsBombs, BombScrpsDropAfterBoom, RadiusDropObjects, HeightDropObjects, ExplosionForce)

protected:
    Routine Throw() override;

private:
    int CountSrapsBombs = 15;
    Pool::Bomb BombScrpsDropAfterBoom{};
    float RadiusDropObjects = 5, HeightDropObjects = 8; // bombs fly toward a random point at most this far to each side, and this far up
    float ExplosionForce = 10;                          // impulse with which each bomb is thrown
};

/// Sticks to the first opponent that it touches, and burns it.
class StickyFlamingScrap : public Component {
public:
    /// Releases the scrap, ready to stick to an opponent of `team`.
    void ReInit(Teams team, const Weapon& weapon);
    void Deactive() { _active = false; }

    float Damage = 1, TimeToDamage = 0.2f; // does `Damage` every `TimeToDamage` seconds
    Ref<Body> RB;
    FIELDS_OF(Component, Damage, TimeToDamage, RB)

protected:
    void OnTriggerEnter(Collider& other) override;
    void OnStep() override;

private:
    void SetFree(bool free);

    Teams _team{};
    Weapon _weapon;
    Ref<IActor> _collisionCar;
    Pose _grip; // pose relative to the car that it sticks to
    float _currentTime = 0;
    bool _active = false;
};

/// Throws burning scraps that stick to opponents.
class Flame_Bomb : public Bomb {
public:
    using Bomb::Init;
    void Init(const Bombs_Config::Upgrade& upgrade) override;
    void Boom(bool deactivate) override;

    FIELDS_OF(Bomb, Scrap, LifeTimeFlamingScrap, Art_SpeedMultiplier, MinAngleX, MaxAngleX, ExplosionForce)

protected:
    void OnDisabled() override;

private:
    void MakeScraps(int count);
    void Throw(StickyFlamingScrap& scrap);
    Routine BurnOut();

    std::string Scrap; // the scraps' template
    std::vector<Ref<StickyFlamingScrap>> _scraps;
    float LifeTimeFlamingScrap = 5, Art_SpeedMultiplier = 2; // lifetime in seconds; shrinking speed: at 2, the scraps vanish within half a second
    float MinAngleX = 0, MaxAngleX = 70;                     // degrees upward
    float ExplosionForce = 10;                               // impulse with which each scrap is thrown
    float _scrapDamage = 0, _scrapReloadSecondToDamage = 0.2f;
};

/// A bomb that walks to the nearest opponent.
class Spider_Bomb : public Bomb {
public:
    using Bomb::Init;
    void Init(const Bombs_Config::Upgrade& upgrade) override;

    FIELDS_OF(Bomb, SpiderAnimator, Steps, MovementSpeed, RotationSpeed, RadiusCheckTarget, FrameToFindTarget)

protected:
    void OnEnabled() override;
    void OnStep() override;
    void OnContactEnter(const Contact& contact) override;

private:
    void FindTarget();

    Ref<Animator> SpiderAnimator;
    Ref<SceneObject> Steps;                            // the sound of its steps
    float MovementSpeed = 0.1f, RotationSpeed = 0.25f; // units and degrees per second
    float RadiusCheckTarget = 5;
    int FrameToFindTarget = 20; // physics steps between searches
    int _step = 0;
    Ref<IActor> _target;
};

/// Starts at its car's nose, homes in on the nearest opponent ahead and explodes at the first thing that it hits.
class Bomb_Rocket : public Bomb {
public:
    using Bomb::Init;
    void Init(Teams team, IActor* attacker, const Weapon& weapon) override;

    FIELDS_OF(Bomb, SpeedAcseleration, RotateSpeed, TimeToRotate, RadiusCheckTarget, AngleCheckTarget, ProjectileImpact)

protected:
    void OnStep() override;
    void OnTriggerEnter(Collider&) override {} // a rocket needs a real collision
    void OnContactEnter(const Contact& contact) override;

private:
    void FindTarget();

    float SpeedAcseleration = 40;                        // units per second squared
    float RotateSpeed = 10;                              // degrees per physics step
    float TimeToRotate = 0.2f;                           // seconds before it starts to turn
    float RadiusCheckTarget = 25, AngleCheckTarget = 50; // units; degrees to either side
    Pool::ProjectilesImpacts ProjectileImpact{};
    Ref<IActor> Target;
    float _flight = 0; // seconds since the launch
};

/// Opens a black hole that draws opponents in, hurts them and finally throws them out.
class BlackWhole_Bomb : public Bomb {
public:
    using Bomb::Init;
    void Init(const Bombs_Config::Upgrade& upgrade) override;
    void Boom(bool deactivate) override;

    FIELDS_OF(Bomb, LifeTimeBlackWhole, BlackWholeSphereGO, BlackWholeAnimator, RadiusMagnetToBlackWhole, MagnetSpeed, RadiusDropObjects,
              ExplosionForce, dmgPerFrameInBlackWhole, _minDist, _offset)

protected:
    void OnEnabled() override;
    void OnStep() override;
    void OnDisabled() override;

private:
    struct Captured {
        Ref<IActor> actor;
        Ref<Body> body;
    };

    Routine Expire();
    void Capture();
    void Pull(Captured& victim);
    void Release(bool isThrown);

    float LifeTimeBlackWhole = 10; // seconds from the drop until the hole closes
    Ref<SceneObject> BlackWholeSphereGO;
    Ref<Animator> BlackWholeAnimator;
    float RadiusMagnetToBlackWhole = 25, MagnetSpeed = 2; // units; units per second
    float RadiusDropObjects = 5, ExplosionForce = 150;    // spread and impulse when victims are thrown out
    float dmgPerFrameInBlackWhole = 0.2f;                 // per physics step, to victims closer than `_minDist`
    float _minDist = 1;
    Vec3 _offset = {0, 0.2f, 0}; // position of the hole's center relative to the bomb
    std::vector<Captured> _captured;
    bool _isPulling = false;
};

/// The bomb that an `AutoSpawnerBomb` drops.
class Bomb_FromCar : public Bomb {
public:
    FIELDS_OF(Bomb)
};

/// Drops a bomb behind its car every `timeToSpawnBomb` seconds of gameplay.
class AutoSpawnerBomb : public Component {
public:
    void Init(IActor& owner) { _owner = &owner; }
    void Run() { IsRunning = true; }
    void Stop() { IsRunning = false; }

    bool IsRunning = false;

    FIELDS_OF(Component, bombType, timeToSpawnBomb, forceDir, powerForce, _bombSpawnPoint)

protected:
    void OnStep() override;

private:
    void Spawn();

    Pool::Bomb bombType = Pool::Bomb::Bomb_FromCar;
    float timeToSpawnBomb = 1.5f;
    Vec3 forceDir; // axis of the torque that spins the bomb
    float powerForce = 2;
    Ref<Transform> _bombSpawnPoint;
    float _currentTimeToSpawnBomb = 0;
    Ref<IActor> _owner;
};
