#pragma once

#include "engine/scene/scene_object.h"

/// Rotates its object about its local axes.
class Rotator : public Component {
public:
    void StartRotate() { _isRotating = true; }
    void StopRotate() { _isRotating = false; }

    bool NeedOffAfterFinishGame = true;
    FIELDS_OF(Component, SpeedMin, SpeedMax, RotateX, RotateY, RotateZ, NeedOffAfterFinishGame)

protected:
    void OnCreated() override;
    void OnStep() override;

private:
    float SpeedMin = 1, SpeedMax = 2; // degrees per physics step
    bool RotateX = false, RotateY = false, RotateZ = false;
    float _speed = 0;
    bool _isRotating = true;
};
