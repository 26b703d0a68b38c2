#pragma once

#include "engine/core/event.h"
#include "engine/physics/body.h"

/// A piece of a wagon that flies off and shrinks away after a while. It can be put back.
class Scrap : public Component {
public:
    CLASS_ENUM(Actions, Drop, Static)

    void Active(Vec3 centerScrapsPosition);
    void DeActive();

    FIELDS_OF(Component, unConnectFromParent, _forcePower, _action, _isNeedHide, _delayToHide, _timeHiding, _transformToScale)

protected:
    void OnCreated() override;

private:
    Routine Hide();
    Transform& Shrinking() const { return _transformToScale ? *_transformToScale : GetTransform(); }

    bool unConnectFromParent = true;
    float _forcePower = 5;
    Actions _action = Actions::Drop;
    bool _isNeedHide = true;
    float _delayToHide = 2, _timeHiding = 1; // seconds
    Ref<Transform> _transformToScale;
    Vec3 _startScale = Vec3::One();
    RoutineHandle _hide;
};

/// Drops all scraps of a wagon together. Scraps are inactive until then.
class ScrapsManager : public Component {
public:
    /// Throws an exception if `IsDropped` is set.
    void Drop();
    void ResetToDefault();

    Event<> onDrop, onResetToDefault;
    bool IsDropped = false;

    FIELDS_OF(Component, _scraps)

protected:
    void OnCreated() override;

private:
    std::vector<Ref<Scrap>> _scraps;
    std::vector<Pose> _defaults; // poses relative to the wagon
};
