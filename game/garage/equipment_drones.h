#pragma once

#include "game/data/equipment_slot.h"
#include "game/ui/panel.h"

/// The car's drones, which circle around it.
class CircleFlyingDronesManager : public AnimPanel {
public:
    /// Replaces the drones shown so far.
    void ReInit(const EquipmentSlots& slots);

    FIELDS_OF(AnimPanel, _placeHolder, _speed, _radius)

protected:
    void OnFrame() override;

private:
    Ref<Transform> _placeHolder;
    float _speed = 10; // degrees per second
    float _radius = 1.9f;
    float _angle = 0;
};
