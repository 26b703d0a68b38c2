#pragma once

#include "engine/animation/animator.h"
#include "game/data/equipment_slot.h"
#include "game/weapons/drones/dron.h"

/// Turns into a stronger copy of another drone of its car when play begins.
class Dron_Polymorph : public Dron {
public:
    void Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) override;
    /// Starts the transformation into `original`. Without this call, the drone just accompanies its car.
    void TransformDrone(const EquipmentData& original) { Start(TransformDrone_Cor(original)); }

    Event<Dron&> onTransformed; ///< passes the copy that replaces this drone

    FIELDS_OF(Dron, Animator, GFX_ClonedDrone, ColorDublicateDrone)

protected:
    void OnStep() override { FollowDronePoint(); }

private:
    Routine TransformDrone_Cor(EquipmentData original);
    Dron* MakeCopy(const EquipmentData& original);

    Ref<::Animator> Animator;
    Ref<SceneObject> GFX_ClonedDrone; // visual effect that moves to the copy
    Color ColorDublicateDrone = {0.8f, 0.8f, 0.7f, 1};
    DronsConfig::Upgrade _polimorphUPG;
};
