#pragma once

#include "engine/scene/scene_object.h"

class Car_Player;

/// Comes and goes within half a second.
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

/// Points from the player's car to what the mission wants next, or to his nearest opponent in the arena, unless it is near.
class ArrowToTarget : public Component {
public:
    static ArrowToTarget* Instance();
    /// Something else is wanted: the arrow looks for it soon.
    void ReInit();
    /// It comes once it has found something to point to.
    void EnableArrow() { _isActive = true; }
    void DisableArrow();
    const SceneObject* Target() const { return _targetTransform.Get(); }

    FIELDS_OF(Component, DistOff, MaxFrameToFindTarget, _speedRotation, _arrow)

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
    Ref<SceneObject> _targetTransform;
    bool _isActive = false;
    int _currentFrame = 0;
    Quat _rotation;
};
