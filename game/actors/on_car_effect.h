#pragma once

#include "engine/render/particles.h"

#include <vector>

/// Fire or lightning that follows a car.
class Car_OnCar_Effect : public Component {
public:
    void Init(Transform& target);
    void SetOn(bool on);
    void SetEmition(bool on);
    /// Shows the effect at `anchor` for `seconds` seconds.
    void Flash(Transform& anchor, float seconds);
    /// Stops emitting particles, and turns the effect off when the last ones have faded.
    void End();
    void Off();
    FIELDS_OF(Component, On_Obj, Particles)

protected:
    void OnStep() override;
    void OnFrame() override { OnStep(); }

private:
    Routine Fade();
    Routine EndAfter(float seconds);
    Ref<SceneObject> On_Obj;
    std::vector<Ref<ParticleEffect>> Particles;
    Ref<Transform> _target;
};
