#pragma once

#include "engine/physics/body.h"
#include "engine/physics/contact.h"
#include "game/actors/car_triggers.h"
#include "game/contracts/pool_keys.h"
#include "game/weapons/hits.h"

class ObjectOnCollision;

/// Falls into its parts, once. They lie ready below it, switched off.
class DestructObject : public Component {
public:
    void Destruct();

    Event<> onDestruct;
    bool MissionON = false;         ///< counts for the level's mission
    bool IsFreezedDestruct = false; ///< unbreakable for now

    FIELDS_OF(Component, Parts, MissionON, IsFreezedDestruct, IsDestructOnEnable, TimeToDestroyGOAfterDestruct, refSound)

protected:
    void OnFirstFrame() override;

private:
    std::vector<Ref<ObjectOnCollision>> Parts;
    bool IsDestructOnEnable = false;
    float TimeToDestroyGOAfterDestruct = 0; // seconds
    std::string refSound = "event:/Objects/Break/wood";
    bool _isDestructed = false;
};

/// A lamp post, a fence, a loose part: cars, teeth and blasts knock it over, or break it when it can break. After a while it is gone.
class ObjectOnCollision : public Component, public virtual IBlastable, public virtual IGnawable {
public:
    void GetDamage_FromBomb();
    void OnBlast(Vec3, Teams) override { GetDamage_FromBomb(); }
    bool OnGnawed(float damage) override;
    /// Thrown out of a thing that broke.
    void DestructObjectCall();
    bool IsAlive() const { return _isAlive; }

    Event<float> onChangeHP;
    Ref<Body> RB;

    FIELDS_OF(Component, HP, Collision_GetDmgInOneSpeed, TimeToOff_Sec, ForcePush, RB, Art, refSound)

protected:
    void OnFirstFrame() override { _isStarted = true; }
    void OnContactEnter(const Contact& contact) override;
    void OnTriggerEnter(Collider& other) override;

private:
    void Hit(const SceneObject& by, Vec3 velocity);
    void Fall();

    float HP = 40;
    float Collision_GetDmgInOneSpeed = 0.5f; // by the square of the speed: 40 points break at 9 units a second
    float TimeToOff_Sec = 3;                 // 0: it stays
    float ForcePush = 500;
    Ref<Transform> Art;
    std::string refSound = "event:/Objects/Break/knock";
    bool _isStarted = false, _isAlive = true, _isLeaving = false;
};

/// A container, a crate: counts as destroyed when it was pushed far enough. It may blow up then.
class ObjectMoveToDestroy : public Component {
public:
    void Destruct();
    bool IsDestroyed() const { return _isDeath; }

    Event<> onDestruct;
    bool MissionON = false; ///< counts for the level's mission
    FIELDS_OF(Component, MissionON, DistanceToDestroy, TimeToOff_Sec, Art, Art_SpeedMultiplier, BombTypeBoom, refSound)

protected:
    void OnFirstFrame() override { _startPosition = GetTransform().Position(); }
    void OnStep() override;

private:
    void Explode();

    float DistanceToDestroy = 2, TimeToOff_Sec = 0; // 0: it stays
    Ref<Transform> Art;
    float Art_SpeedMultiplier = 2; // 1: shrinks in a second
    Pool::Bomb BombTypeBoom = Pool::Bomb::none;
    std::string refSound = "event:/Objects/Break/container";
    Vec3 _startPosition;
    bool _isDeath = false;
};
