#pragma once

#include "engine/animation/animator.h"
#include "game/data/equipment_slot.h"
#include "game/weapons/drones/dron.h"

/// Turns into a stronger copy of another drone of its car, as soon as one plays.
class Dron_Polymorph : public Dron {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    /// Without an original it stays what it is: good company.
    void TransformDrone(const EquipmentData& original) { Start(TransformDrone_Cor(original)); }

    Event<Dron&> onTransformed; ///< the copy, which takes its place

    FIELDS_OF(Dron, Animator, GFX_ClonedDrone, ColorDublicateDrone)

protected:
    void OnStep() override { FollowDronePoint(); }

private:
    Routine TransformDrone_Cor(EquipmentData original);
    Dron* MakeCopy(const EquipmentData& original);

    Ref<::Animator> Animator;
    Ref<SceneObject> GFX_ClonedDrone; // goes on with the copy
    Color ColorDublicateDrone = {0.8f, 0.8f, 0.7f, 1};
    DronsConfig::Upgrade _polimorphUPG;
};
