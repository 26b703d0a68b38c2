#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"

/// Turns the view while a finger drags.
class CameraRotateAround : public Component {
public:
    float sensitivity = 3;
    FIELDS_OF(Component, sensitivity)

protected:
    void OnFrame() override;
};

/// Pushes a body towards a point, or away from it.
class ForceToPoint : public Component {
public:
    void DoForce();
    FIELDS_OF(Component, rb, pointToForce, forcePower, torqueForce, isInvert)
    METHODS_OF(Component, DoForce)

protected:
    void OnEnabled() override { DoForce(); }

private:
    Ref<Body> rb;
    Ref<Transform> pointToForce;
    float forcePower = 25;
    Vec3 torqueForce;
    bool isInvert = false;
};

/// A light that flickers: the opacity glides from one chance value to the next.
class RandomizerAlphaRange : public Component {
public:
    float minAlpha = 0.1f, maxAlpha = 0.9f, speedChange = 1;
    FIELDS_OF(Component, minAlpha, maxAlpha, speedChange)

protected:
    void OnCreated() override { _current = _target = minAlpha; }
    void OnFrame() override;

private:
    float _current = 0, _target = 0;
};

/// Flips a switch of an animator at each call.
class AnimatorToggle : public Component {
public:
    void TriggerAnimatorBoolean();
    FIELDS_OF(Component, targetAnimator, propertyName, propertyState)
    METHODS_OF(Component, TriggerAnimatorBoolean)

private:
    Ref<Animator> targetAnimator;
    std::string propertyName;
    bool propertyState = false;
};

/// Passes an event of a clip on to another object.
class AnimationEventManager : public Component {
public:
    void AnimationEvent(const std::string& functionName);
    FIELDS_OF(Component, _receiver)
    METHODS_OF(Component, AnimationEvent)

private:
    Ref<SceneObject> _receiver;
};

/// A model for display alone shows what it does in play.
class OnlyArtAnimator_Controller : public Component {
public:
    FIELDS_OF(Component, controller)

protected:
    void OnEnabled() override;

private:
    Ref<Animator> controller;
};

/// Everything below casts no shadow, or does again.
class DisablerShadow : public Component {
public:
    void DisableAllShadow();
    FIELDS_OF(Component, castsShadow)
    METHODS_OF(Component, DisableAllShadow)

private:
    bool castsShadow = false;
};
