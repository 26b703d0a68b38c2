#pragma once

#include "engine/scene/scene_object.h"

class Car_Player;

/// Shows and hides the arrow by growing and shrinking it within half a second.
class ArrowSmoothShowHide : public Component {
public:
    CLASS_ENUM(State, Showing, Hiding, Showed, Hided)
    void Show() { TryStartTransitionTo(State::Showing, State::Showed); }
    void Hide() { TryStartTransitionTo(State::Hiding, State::Hided); }
    State CurState = State::Hided;

    FIELDS_OF(Component, _timeTransition)

protected:
    void OnCreated() override { GetTransform().SetLocalScale({}); }
    void OnFrame() override;

private:
    void TryStartTransitionTo(State transition, State end);
    float _timeTransition = 0.5f, _shown = 0;
    State _end = State::Hided;
};

/// Points from the player's car to the mission's nearest target, or in the arena to the nearest opponent. Hidden while the target is close.
class ArrowToTarget : public Component {
public:
    static ArrowToTarget* Instance();
    /// Call this when the target has changed; the arrow soon looks for the new one.
    void ReInit();
    /// The arrow appears once it has found a target.
    void EnableArrow() { _isActive = true; }
    void DisableArrow();
    const SceneObject* Target() const { return _targetTransform.Get(); }
    const ArrowSmoothShowHide& Arrow() const { return *_arrow; }

    FIELDS_OF(Component, DistOff, MaxFrameToFindTarget, _speedRotation, _arrow, _shape)

protected:
    void OnFirstFrame() override { Start(Begin()); }
    void OnLateFrame() override;

private:
    Routine Begin();
    void FindTarget();
    void Point(const Car_Player& player);

    float DistOff = 5, _speedRotation = 10;
    int MaxFrameToFindTarget = 10;
    Ref<ArrowSmoothShowHide> _arrow;
    Ref<Transform> _shape;
    Ref<SceneObject> _targetTransform;
    bool _isActive = false;
    int _currentFrame = 0;
    Quat _rotation;
};
