#pragma once

#include "engine/scene/scene_object.h"
#include "engine/sound/sound.h"

#include <vector>

class Car;
class OffsetTexture;
class Trail;

/// Turns the wheels of a car's model and runs its treads.
class Car_WheelsArt_Controller : public Component {
public:
    /// Call once per physics step. `speed` is a fraction of the top speed.
    void SetRotate(float speed, bool goBack);
    /// For a car that is moved without driving: rolls wheels of `radius` over `distance`.
    void Roll(float distance, float radius) { SetRotate(distance / radius * RadToDeg / SpeedMultiplier, false); }
    /// Sets the steering angle of the front wheels, in degrees to the right.
    void SetTargetRotateTurn(float turnAngle) { _targetTurn = turnAngle; }

    float SpeedMultiplier = 7, speedRotateTurn = 180; ///< `speedRotateTurn` in degrees per second
    FIELDS_OF(Component, SpeedMultiplier, speedRotateTurn)

protected:
    void OnFrame() override;

private:
    void Find();

    struct Wheel {
        Ref<Transform> part;
        bool isLeft, isFront;
    };
    std::vector<Wheel> _wheels;              // parts of the model named wheel_...
    std::vector<Ref<OffsetTexture>> _treads; // parts of the model named tread_...
    float _spin = 0, _turn = 0, _targetTurn = 0;
    bool _isFound = false;
};

/// Draws tire marks while a car drifts, and for a while after.
class Car_WheelTrails_v2 : public Component {
public:
    void Init(Car& car, float driftAngle, float driftEndTime, float driftEffectMinSpeed);
    void SetDriftTrail(bool on);
    FIELDS_OF(Component, Trails, Drift)

protected:
    void OnStep() override;

private:
    std::vector<Ref<Trail>> Trails;
    Ref<SoundEmitter> Drift;
    Ref<Car> _car;
    float _driftAngle = 20, _driftEndTime = 30, _driftEffectMinSpeed = 10;
    float _driftCounter = -1;
    int _checkCounter = 0;
    bool _isDrifting = false;
};
