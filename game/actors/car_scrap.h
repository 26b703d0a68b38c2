#pragma once

#include "engine/scene/scene_object.h"

/// A part that flies off when a car dies.
class Car_Scrap : public Component {
public:
    void Init();
    void DropScrap(float force, Vec3 position, float radius);
    void DropWithoutForce();
    void ResetLocation();

    float TimeToOff_Sec = 2, Art_SpeedMultiplier = 2;
    FIELDS_OF(Component, TimeToOff_Sec, Art_SpeedMultiplier)

private:
    Routine Shrink();
    Pose _start;
    Vec3 _startScale = Vec3::One();
};
