#pragma once

#include "game/level/collectibles.h"

/// A pickup with alloy, chemicals, electronics, an energy cell, turbo or a key. Only the player's own car can collect it.
class ResourceCollectible : public BaseCollectible {
public:
    void Init(OnCollect onCollect, bool addForce) override;
    void Collect() override;
    void SetTouch(bool touch);

    Ref<SceneObject> Body_Obj;
    Ref<Collider> ColliderTrigger;
    float TimeToEndAfterCollect = 1, TimeToCanCollect = 1.5f, Force = 5;
    Vec2 throwDirection; ///< along x and z; 1 is the full force
    FIELDS_OF(BaseCollectible, Body_Obj, ColliderTrigger, TimeToEndAfterCollect, TimeToCanCollect, Force)

protected:
    void OnEnabled() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Routine Rest();
    Routine End();
};

/// Decides what cars and broken objects drop, and counts what the player collects.
class ResourcesCollectibles_Controller : public Component {
public:
    using Type = Contracts::ResourcesCollectibles_Controller::Type;
    struct Resource {
        Type TypeRes{};
        float Percent = 0;
    };

    void Init();
    /// Drops `num` pickups of random types, drawn with the level's probabilities. Up to five land without overlapping.
    void ResourcesSpawn(Vec3 position, int num);
    /// Drops one pickup, with the level's probability for broken objects.
    void ResourcesTry(Vec3 position);
    void SpawnResource(Vec3 position, Type type, bool addforce);
    const std::vector<Ref<BaseCollectible>>& GetResourceCollectible() const { return _resourcesCollectible; }

    FIELDS_OF(Component)

private:
    void OnCollect(BaseCollectible& pickUp);
    Type Draw() const;
    ResourceCollectible* Throw(Vec3 position, Type type, Vec2 direction);
    Routine ThrowHigh(Vec3 position, Type type, bool addforce);
    Routine ScanScene();

    std::vector<Resource> _resources;
    std::vector<Ref<BaseCollectible>> _resourcesCollectible;
};
