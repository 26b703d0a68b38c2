#pragma once

#include "engine/scene/scene_object.h"
#include "game/contracts/missions.h"

#include <vector>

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

/// Points from the player's car to what the mission wants next, unless it is near.
class ArrowToTarget : public Component {
public:
    CLASS_ENUM(TargetType, None, Enemy, Ruby, DestructObject, ObjMoveDestroy, Finish, MissionFriend, CheckPoint, ButtonToFinish,
               CardKey_Or_CarEnemyWithCardKey, Boss, SubMission_goToFinish, AliensAndEnemies)

    static ArrowToTarget* Instance();
    void ReInit();
    /// Only this one; with none the arrow rests.
    void SetArrowTarget(SceneObject* target);
    void AddCollectibleObjectToTargets(SceneObject& bonus) { _targets.push_back(&bonus); }
    void EnableArrow();
    void DisableArrow();
    const SceneObject* Target() const { return _targetTransform.Get(); }

    FIELDS_OF(Component, DistOff, MaxFrameToFindTarget, _speedRotation, _arrow)

protected:
    void OnFirstFrame() override { Start(Begin()); }
    void OnLateFrame() override;

private:
    Routine Begin();
    template<class T> void AddTargets();
    /// Whoever hasn't found them by then is shown the way to the buttons.
    Routine ShowButtons();
    void FindTarget();
    void Point(const Car_Player& player);

    float DistOff = 5, _speedRotation = 10;
    int MaxFrameToFindTarget = 10;
    Ref<ArrowSmoothShowHide> _arrow;
    std::vector<Ref<SceneObject>> _targets;
    Ref<SceneObject> _targetTransform;
    TargetType _arrowTargetType{};
    bool _isActive = false;
    int _currentFrame = 0;
    Quat _rotation;
    RoutineHandle _buttons;
};
