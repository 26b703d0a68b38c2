#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/marks.h"
#include "game/contracts/actors.h"
#include "game/contracts/enum_forwards.h"
#include "game/foundation/pools.h"
#include "game/weapons/hits.h"

class CollectibleObject_Place;

/// Base of everything that a car collects by driving through it.
class BaseCollectible : public BasePoolElement, public IImmovable {
public:
    using ResourceType = Contracts::ResourcesCollectibles_Controller::Type;
    using OnCollect = std::function<void(BaseCollectible&)>;

    virtual void Init(OnCollect onCollect, bool addForce);
    /// Calls the function passed to `Init`, but only once.
    virtual void Collect();

    ResourceType Type{};
    Ref<SceneObject> Effect_Obj; ///< shown when the object is collected: sparks, and a sound if the player collected it
    FIELDS_OF(BasePoolElement, Type, Effect_Obj)

protected:
    void OnDisabled() override { SetUnUse(); }

    OnCollect _onCollect;
    bool _isInited = false, _isCollected = false;
};

/// A pickup with health, turbo, bombs or rubies. Any `Car_Player` can collect it, even one driven by the computer.
class CollectibleObject : public BaseCollectible, public virtual IBonus {
public:
    using Types = Contracts::CollectibleObject::Types;

    void Collect() override;
    void SetTouch(bool touch);

    Types CurrentBonusType() const override { return TypeObj; }
    bool IsActive() const override { return Object().IsActive() && _active; }
    int GetGameObjectInstanceID() const override { return Object().Id(); }
    Vec3 Forward() const override { return GetTransform().Forward(); }
    Quat Rotation() const override { return GetTransform().Rotation(); }
    Vec3 Position() const override { return GetTransform().Position(); }

    Types TypeObj{};
    float Count = 1;
    bool IsTargetingArrow = true;
    bool WithoutPlace = false; ///< true: not on a stand
    float TimeToEndAfterCollect = 1;
    Ref<CollectibleObject_Place> Place;
    Ref<SceneObject> Art_Obj;
    Ref<Collider> ColliderTrigger;
    FIELDS_OF(BaseCollectible, TypeObj, Count, IsTargetingArrow, WithoutPlace, TimeToEndAfterCollect, Art_Obj, ColliderTrigger)

protected:
    void OnEnabled() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Routine End();
    bool _active = true;
};

/// Makes a pickup hover and rotate, so that it catches the eye.
class PickUpArt : public Component {
public:
    /// Returns to its original position and rotation, and stays there.
    void Rest() { _isResting = true; }

    float height = 0.25f, speed = 120; ///< units; degrees per second
    FIELDS_OF(Component, height, speed)

protected:
    void OnFrame() override;

private:
    float _time = 0;
    bool _isResting = false;
};

/// A row of lamps that shows how soon a bonus respawns. They light up one after the other, the first one as soon as the bonus is gone.
class ProgressBonus : public Component {
public:
    void Show(float fraction);
    FIELDS_OF(Component, lit, dark)

private:
    Color lit = Color::Hex(0xFFD21F), dark = Color::Hex(0x2A2438, 0.7f);
};

/// A stand that respawns its bonus after a while. An arc on the ground shows the time left.
class CollectibleObject_Place : public Component {
public:
    void BonusCollected();

    Ref<SceneObject> Bonus;
    Ref<GroundMark> Ring;             ///< ring around the bonus, hidden while the bonus is gone
    Ref<LineRenderer> SpriteProgress; ///< arc that shows the time left until the bonus respawns
    float TimeToNext = 5;
    FIELDS_OF(Component, Bonus, Ring, SpriteProgress, TimeToNext)

protected:
    void OnFirstFrame() override;
    void OnDisabled() override { _isWaiting = false; }

private:
    Routine Return();
    /// `left` is the fraction of the time left, 0 to 1.
    void ShowProgress(float left);

    Ref<ProgressBonus> _lamps;
    bool _isWaiting = false;
};

/// Lists all bonuses of a level, and separately those that a magnet may pull.
class CollectibleObjects_Level : public Component {
public:
    void Init();
    void AddCollectibleObject(CollectibleObject& bonus);
    void AddToMagnetList(CollectibleObject& bonus) { CollectiblesForMagnet.push_back(&bonus); }
    bool ExistInList(const CollectibleObject& bonus) const;
    /// Throws a ruby into the air at `position`, where a car has died. The ruby can be collected once it has landed.
    void DropRuby(Vec3 position) { Start(Drop(position)); }
    const std::vector<Ref<CollectibleObject>>& GetAllCollectible() const { return Collectibles; }
    const std::vector<Ref<CollectibleObject>>& GetCollectiblesForCarMagnet() const { return CollectiblesForMagnet; }
    FIELDS_OF(Component)

private:
    Routine Drop(Vec3 position);

    std::vector<Ref<CollectibleObject>> Collectibles, CollectiblesForMagnet;
};

/// Throws bonus boxes out of broken objects.
class BonusCollectibles_Controller : public Component {
public:
    void Init(CollectibleObjects_Level* collectibles) { _collectibleObjects = collectibles; }
    void SpawnBonus(Vec3 position, Pool::Bonus bonusType, bool addForce);
    FIELDS_OF(Component)

private:
    Routine Spawn(Vec3 position, Pool::Bonus bonusType, bool addForce);
    Ref<CollectibleObjects_Level> _collectibleObjects;
};

/// Throws a pickup out of a broken object: upward and a little to a random side.
void ThrowOut(Body& body);
