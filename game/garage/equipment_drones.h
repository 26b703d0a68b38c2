#pragma once

#include "game/data/equipment_slot.h"
#include "game/ui/panel.h"

/// The drones that the car takes along fly around it in a circle.
class CircleFlyingDronesManager : public AnimPanel {
public:
    /// In place of those that fly there.
    void ReInit(const EquipmentSlots& slots);

    FIELDS_OF(AnimPanel, _placeHolder, _speed, _radius)

protected:
    void OnFrame() override;

private:
    Ref<Transform> _placeHolder;
    float _speed = 10; // degrees a second
    float _radius = 1.9f;
    float _angle = 0;
};
