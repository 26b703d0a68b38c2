#pragma once

#include "engine/render/particles.h"

#include <string>

/// Gone so many seconds after it came on.
class DestroyOnTime : public Component {
public:
    FIELDS_OF(Component, Time)

protected:
    void OnEnabled() override { Start(End()); }

private:
    Routine End();
    float Time = 1;
};

/// Switches itself off after so many physics steps, once in its life.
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

/// Leaves a copy of a template behind when it goes, unless all that it belongs to goes.
class GenerateOnDisable : public Component {
public:
    FIELDS_OF(Component, InstanceToGnt)

protected:
    void OnDisabled() override;

private:
    std::string InstanceToGnt;
};

/// Goes with the last piece of its effect.
class Particle_DestroyOnEnd : public Component {
public:
    FIELDS_OF(Component, OnDestroyFlag, _particle)

protected:
    void OnFrame() override;

private:
    bool OnDestroyFlag = true; ///< else it is only switched off
    Ref<ParticleEffect> _particle;
};
