#pragma once

#include "game/foundation/pool_v2.h"
#include "game/level/collectibles.h"

/// One of the places where a level's gift box can be hidden.
class BoxOnLevel_Giftboxes : public Component {
public:
    using GiftBox_Type = Contracts::GiftBoxesConfig::GiftBox_Type;
    void Init(GiftBox_Type typeInit);

    Ref<SceneObject> BoxGold, BoxSilver;
    Ref<SceneObject> PremiumGFX, MechanistGFX; ///< shown when the golden or the silver box is taken
    FIELDS_OF(Component, BoxGold, BoxSilver, PremiumGFX, MechanistGFX)

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    GiftBox_Type _type{};
    bool _isTaken = false;
};

/// A gift box that was thrown out of a wagon.
class GiftBoxCollectible : public BaseCollectible {
public:
    void Collect() override;

    Contracts::GiftBoxesConfig::GiftBox_Type TypeObj{};
    Ref<SceneObject> Art;
    FIELDS_OF(BaseCollectible, TypeObj, Art)

protected:
    void OnEnabled() override;
    void OnTriggerEnter(Collider& other) override;

private:
    bool _active = true;
};
class GiftBoxesCollectibles_Controller : public Component {
public:
    void SpawnGiftBox(Vec3 position, Contracts::GiftBoxesConfig::GiftBox_Type boxType, bool addForce) { Start(Spawn(position, boxType, addForce)); }
    FIELDS_OF(Component)

private:
    Routine Spawn(Vec3 position, Contracts::GiftBoxesConfig::GiftBox_Type boxType, bool addForce);
};

/// A part of the rocket, in its crater. Levels have none until the rocket has been destroyed.
class RocketPartOnLevel_Part : public Component {
public:
    struct Part {
        int ID = 0;
        Ref<SceneObject> Part_Obj;
        FIELDS(ID, Part_Obj)
    };
    void Init(int id);
    void OffAll();

    std::vector<Part> Parts;
    Ref<Transform> Crater; ///< stays when the rocket part is taken
    FIELDS_OF(Component, Parts, Crater)

protected:
    void OnCreated() override;
    void OnTriggerEnter(Collider& other) override;

private:
    int _partID = -1;
};

/// Call this at the start of a level. Puts its gift box, if it has one, into a random hiding place, and shows the level's rocket part
/// unless the player has found it already.
void PlacePrizes(int rocketPartID);
