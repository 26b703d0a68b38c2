#pragma once

#include "engine/animation/animator.h"
#include "engine/render/mesh_renderer.h"
#include "game/level/collectibles.h"

class CollectibleObject_PlaceVer2;

/// A bonus that stays where it was set: it isn't pooled, and drivers don't look for it.
class CollectibleObjectVer2 : public Component {
public:
    using Types = Contracts::CollectibleObject::Types;

    void Collect();
    /// Nearer to a magnet, never past it.
    void MagnetMove(Vec3 target, float distance, float speed);

    Types Type{};
    float Count = 1;
    Ref<CollectibleObject_PlaceVer2> Place;
    FIELDS_OF(Component, Type, Count, Place)

protected:
    void OnEnabled() override { _active = true; }
    void OnTriggerEnter(Collider& other) override;

private:
    bool _active = true;
};

/// A row of lamps that tells how soon a bonus is back.
class ProgressBonus : public Component {
public:
    int GetMaxCountProgress() const { return int(ProgressObjs.size()); }
    void SetActiveIndicatorByIndex(int index) { ProgressObjs[size_t(index)]->look.glow = glow; }
    void SetAllActive() { SetAll(glow); }
    void SetAllDeactive() { SetAll(0); }

    std::vector<Ref<MeshRenderer>> ProgressObjs;
    float glow = 1; ///< of a lamp that is lit
    FIELDS_OF(Component, ProgressObjs, glow)

private:
    void SetAll(float value) {
        for (const auto& lamp : ProgressObjs) lamp->look.glow = value;
    }
};

/// Brings its bonus back when all lamps are lit.
class CollectibleObject_PlaceVer2 : public Component {
public:
    void BonusCollected();

    Ref<SceneObject> Bonus, sparks_pickUp;
    Ref<Animator> animator;
    Ref<ProgressBonus> ProgressBonusSystem;
    float TimeToNext = 5;
    FIELDS_OF(Component, Bonus, sparks_pickUp, animator, ProgressBonusSystem, TimeToNext)

protected:
    void OnFirstFrame() override;
    void OnDisabled() override { _return.Stop(); }

private:
    Routine Return();
    void Show(bool hasBonus);
    RoutineHandle _return;
};
