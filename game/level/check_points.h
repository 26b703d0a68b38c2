#pragma once

#include "engine/animation/animator.h"
#include "engine/core/event.h"
#include "engine/physics/collider.h"

#include <functional>

/// A gate to drive through.
class AbstractCheckPoint : public Component {
public:
    void Init(std::function<void(int)> actionTriggerEnter) { _actionTriggerEnter = std::move(actionTriggerEnter); }
    virtual void CheckCollision(Collider& collider) = 0;

    int Index = 1;
    FIELDS_OF(Component, Index)

protected:
    void OnTriggerEnter(Collider& other) override { CheckCollision(other); }
    std::function<void(int)> _actionTriggerEnter;
};
class CheckPoint : public AbstractCheckPoint {
public:
    void CheckCollision(Collider& collider) override;
    FIELDS_OF(AbstractCheckPoint)
};

/// A gate that vanishes in a burst of sparks when the player drives through it. All gates can be passed, in any order.
class CheckPointTutorial : public AbstractCheckPoint {
public:
    void CheckCollision(Collider& collider) override;
    void Activate();
    void DeActivate();
    FIELDS_OF(AbstractCheckPoint, _animator)

private:
    Ref<Animator> _animator;
    bool _isActivated = false;
};

class CheckPointsTutorialController : public Component {
public:
    /// Makes all gates passable again.
    void Reset();
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;

private:
    void Event_CheckPointPassed(CheckPointTutorial& gate);
    std::vector<Ref<CheckPointTutorial>> _checkPoints;
};

/// Shows one gate after another, as many as the mission requires.
class CheckPointsController : public Component {
public:
    void Init(int countCheckPoint);
    void DisableAllCheckPoint();
    SceneObject* ActiveNextCheckPoint();
    SceneObject* GetCurrentCheckPointAndActive();
    CheckPoint* GetCheckPointByIndex(int index) const;

    Event<int> onTriggerCheckPoint; ///< raised when a gate has been passed, after the next one has appeared
    Event<SceneObject&> onActiveNextCheckPoint;
    FIELDS_OF(Component)

protected:
    void OnFirstFrame() override;

private:
    Routine Begin();
    void Event_CheckPointPassed(int indexCheckPoint);

    std::vector<Ref<CheckPoint>> _checkPoints;
    int _index = 0, _maxCountCheckPointsInMissionTarget = 0;
    bool _isInited = false;
};
