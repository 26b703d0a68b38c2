#pragma once

#include "engine/scene/scene_object.h"

/// The camera of a show before the crowd. In an upright window it looks down from higher up: the stage fills it, where there would
/// be a dark sky above and bare ground below. What it looks at stays in its place and as wide as ever.
class StageCamera : public Component {
public:
    FIELDS_OF(Component, _focus, _steepest)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<Transform> _focus;
    float _steepest = 25; // degrees more than as authored, in a window of 9:16
    Vec3 _away;           // from the focus
    Quat _rotation;
};
