#pragma once

#include "engine/physics/body.h"
#include "engine/physics/contact.h"
#include "game/actors/car_triggers.h"
#include "game/contracts/pool_keys.h"
#include "game/weapons/hits.h"

class ObjectOnCollision;

/// Breaks its object into parts, once. Until then the parts are inactive child objects.
class DestructObject : public Component {
public:
    void Destruct();

    Event<> onDestruct;
    bool MissionON = false;         ///< true: breaking the object counts toward the level's mission
    bool IsFreezedDestruct = false; ///< true: can't be broken for now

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

/// A lamp post, a fence, a loose part: cars, bites and blasts knock it over, or break it if it has a `DestructObject`. It disappears
/// after a while.
class ObjectOnCollision : public Component, public virtual IBlastable, public virtual IGnawable {
public:
    void GetDamage_FromBomb();
    void OnBlast(Vec3, Teams) override { GetDamage_FromBomb(); }
    bool OnGnawed(float damage) override;
    /// Makes this part fly off. Called when the object that it belongs to breaks.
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
    float Collision_GetDmgInOneSpeed = 0.5f; // damage per squared speed; 0.5 breaks an object with 40 hit points at 9 units per second
    float TimeToOff_Sec = 3;                 // seconds until it disappears; 0: never
    float ForcePush = 500;
    Ref<Transform> Art;
    std::string refSound = "event:/Objects/Break/knock";
    bool _isStarted = false, _isAlive = true, _isLeaving = false;
};

/// A container or a crate. Counts as destroyed once it has been pushed far enough; some then explode.
class ObjectMoveToDestroy : public Component {
public:
    void Destruct();
    bool IsDestroyed() const { return _isDeath; }

    Event<> onDestruct;
    bool MissionON = false; ///< true: pushing the object away counts toward the level's mission; invaders can't push it
    FIELDS_OF(Component, MissionON, DistanceToDestroy, TimeToOff_Sec, Art, _place, Art_SpeedMultiplier, BombTypeBoom, refSound)

protected:
    void OnFirstFrame() override { _startPosition = GetTransform().Position(); }
    void OnStep() override;
    void OnFrame() override;
    void OnContactEnter(const Contact& contact) override { Resist(contact); }
    void OnContactStay(const Contact& contact) override { Resist(contact); }

private:
    void Resist(const Contact& contact);
    void Explode();

    float DistanceToDestroy = 2,   // units by which the object has to be pushed to count as destroyed
        TimeToOff_Sec = 0;         // seconds until a destroyed object disappears; 0: never
    Ref<Transform> Art, _place;    // `_place` marks where the object stood, until it has been pushed away
    float Art_SpeedMultiplier = 2; // how fast `Art` shrinks before it disappears; 1: within a second
    Pool::Bomb BombTypeBoom = Pool::Bomb::none;
    std::string refSound = "event:/Objects/Break/container";
    Vec3 _startPosition;
    Pose _lastPose;           // before the current physics step
    int _stepsUntilFixed = 0; // physics steps left in which any car can push the object
    bool _isDeath = false;
};
