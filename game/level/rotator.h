#pragma once

#include "engine/scene/scene_object.h"

/// Turns its object about its own axes, for ever or until it is told to stand as it was made.
class Rotator : public Component {
public:
    void StartRotate() { _isRotating = true; }
    void StopRotate() { _isRotating = false; }
    void RotateToDefPos() { _rotateToDefPos = true; }

    bool NeedOffAfterFinishGame = true;
    FIELDS_OF(Component, SpeedMin, SpeedMax, RotateX, RotateY, RotateZ, NeedOffAfterFinishGame)

protected:
    void OnCreated() override;
    void OnStep() override;

private:
    float SpeedMin = 1, SpeedMax = 2; // degrees a physics step
    bool RotateX = false, RotateY = false, RotateZ = false;
    float _speed = 0;
    Quat _defRotation;
    bool _isRotating = true, _rotateToDefPos = false;
};
