#pragma once

#include "engine/scene/scene_object.h"

/// The camera of a stage whose layout has to match the canvas. In a portrait window it steps back, so that the stage keeps its place
/// and width on the screen. It also looks down more steeply there: the stage fills the picture, instead of dark sky above and bare
/// ground below.
class StageCamera : public Component {
public:
    FIELDS_OF(Component, _focus, _steepest, _spare, _centers)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<Transform> _focus;
    float _steepest = 25;  // degrees added to the authored angle in a 9:16 window
    float _spare = 0;      // fraction of the width that a 9:16 window shows in addition; negative if it shows less
    bool _centers = false; // whether a 9:16 window shows `_focus` in the middle
    Pose _authored;
};

/// Widens a camera's field of view in a portrait window beyond the usual limit, so that no one is cut off at the sides. For cut
/// scenes, and wherever else the camera can't step back because it would end up in a tree or in fog. The distortion affects only sky
/// and road.
class FilmLens : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;

private:
    float _plain = 0, _widened = 0; // field of view in degrees, as set by the animator, and as widened
};
