#pragma once

#include "engine/render/particles.h"

#include <string>

/// Destroys its object `Time` seconds after it's activated.
class DestroyOnTime : public Component {
public:
    FIELDS_OF(Component, Time)

protected:
    void OnEnabled() override { Start(End()); }

private:
    Routine End();
    float Time = 1;
};

/// Deactivates its object after `_frames` physics steps, only once.
class DisableAfterFrames : public Component {
public:
    FIELDS_OF(Component, _frames)

protected:
    void OnStep() override {
        if (++_step == _frames) Object().SetActive(false);
    }

private:
    int _frames = 10, _step = 0;
};

/// Leaves an instance of a template behind when its object is deactivated, unless the object's parent is inactive, too.
class GenerateOnDisable : public Component {
public:
    FIELDS_OF(Component, InstanceToGnt)

protected:
    void OnDisabled() override;

private:
    std::string InstanceToGnt;
};

/// Destroys or deactivates its object when the last particle is gone.
class Particle_DestroyOnEnd : public Component {
public:
    FIELDS_OF(Component, OnDestroyFlag, _particle)

protected:
    void OnFrame() override;

private:
    bool OnDestroyFlag = true; ///< true: destroys the object; false: only deactivates it
    Ref<ParticleEffect> _particle;
};
