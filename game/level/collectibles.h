#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/marks.h"
#include "game/contracts/actors.h"
#include "game/contracts/kinds.h"
#include "game/foundation/pools.h"
#include "game/weapons/hits.h"

class CollectibleObject_Place;

/// What a car takes by driving through it.
class BaseCollectible : public BasePoolElement, public IImmovable {
public:
    using ResourceType = Contracts::ResourcesCollectibles_Controller::Type;
    using OnCollect = std::function<void(BaseCollectible&)>;

    virtual void Init(OnCollect onCollect, bool addForce);
    /// Tells its owner, once.
    virtual void Collect();

    ResourceType Type{};
    Ref<SceneObject> Effect_Obj; ///< sparks where it was taken, and a sound for the player
    FIELDS_OF(BasePoolElement, Type, Effect_Obj)

protected:
    void OnDisabled() override { SetUnUse(); }

    OnCollect _onCollect;
    bool _isInited = false, _isCollected = false;
};

/// Health, turbo, bombs, rubies. Every car of the player's class may take it.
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
    bool WithoutPlace = false; ///< lies about freely, not on a stand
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

/// Hovers and turns, so that it catches the eye.
class PickUpArt : public Component {
public:
    /// Comes to stand as it was made.
    void Rest() { _isResting = true; }

    float height = 0.25f, speed = 120; ///< degrees a second
    FIELDS_OF(Component, height, speed)

protected:
    void OnFrame() override;

private:
    float _time = 0;
    bool _isResting = false;
};

/// A row of lamps. The last one comes on when what one waits for is there.
class ProgressBonus : public Component {
public:
    void Show(float share);
    FIELDS_OF(Component, lit, dark)

private:
    Color lit = Color::Hex(0xFFD21F), dark = Color::Hex(0x2A2438, 0.7f);
};

/// Brings its bonus back after a while. Its ring runs down to that moment.
class CollectibleObject_Place : public Component {
public:
    void BonusCollected();

    Ref<SceneObject> Bonus;
    Ref<GroundMark> Ring;             ///< around the bonus
    Ref<LineRenderer> SpriteProgress; ///< around its empty place
    float TimeToNext = 5;
    FIELDS_OF(Component, Bonus, Ring, SpriteProgress, TimeToNext)

protected:
    void OnFirstFrame() override;
    void OnDisabled() override { _isWaiting = false; }

private:
    Routine Return();
    /// How much of the time is left, 0 to 1.
    void ShowProgress(float left);

    Ref<ProgressBonus> _lamps;
    bool _isWaiting = false;
};

/// All bonuses of a level, and those that a magnet may pull.
class CollectibleObjects_Level : public Component {
public:
    void Init();
    void AddCollectibleObject(CollectibleObject& bonus);
    void AddToMagnetList(CollectibleObject& bonus) { CollectiblesForMagnet.push_back(&bonus); }
    bool ExistInList(const CollectibleObject& bonus) const;
    /// Jumps out of who died there. It can be taken when it lies.
    void DropRuby(Vec3 place) { Start(Drop(place)); }
    const std::vector<Ref<CollectibleObject>>& GetAllCollectible() const { return Collectibles; }
    const std::vector<Ref<CollectibleObject>>& GetCollectiblesForCarMagnet() const { return CollectiblesForMagnet; }
    FIELDS_OF(Component)

private:
    Routine Drop(Vec3 place);

    std::vector<Ref<CollectibleObject>> Collectibles, CollectiblesForMagnet;
};

/// Throws bonus boxes out of broken things.
class BonusCollectibles_Controller : public Component {
public:
    void Init(CollectibleObjects_Level* collectibles) { _collectibleObjects = collectibles; }
    void SpawnBonus(Vec3 position, Pool::Bonus bonusType, bool addForce);
    FIELDS_OF(Component)

private:
    Routine Spawn(Vec3 position, Pool::Bonus bonusType, bool addForce);
    Ref<CollectibleObjects_Level> _collectibleObjects;
};

/// How something leaves a broken thing: upwards, a little to some side.
void ThrowOut(Body& body);
