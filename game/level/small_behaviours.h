#pragma once

#include "engine/scene/scene_object.h"
#include "game/foundation/frames_to_action.h"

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
    void OnCreated() override { _framesToAction.SetMaxFrames(_frames); }
    void OnStep() override { _framesToAction.NextFrame(); }

private:
    int _frames = 10;
    FramesToAction _framesToAction{10, [this] { Object().SetActive(false); }};
};

/// Fills a rectangle with copies of its object: `Height` of them along x and `Width` along z.
class Cloner : public Component {
public:
    FIELDS_OF(Component, Height, Width, Offset, IsClone)

protected:
    void OnCreated() override;

private:
    int Height = 1, Width = 1;
    float Offset = 1;
    bool IsClone = false;
};
