#pragma once

#include "engine/scene/scene_object.h"

/// The camera of a stage that the canvas is made for. In an upright window it steps back, so that what it looks at stays in its
/// place and as wide as ever. It also looks down from higher up there: the stage fills the picture, where there would be a dark sky
/// above and bare ground below.
class StageCamera : public Component {
public:
    FIELDS_OF(Component, _focus, _steepest)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    Ref<Transform> _focus;
    float _steepest = 25; // degrees more than as authored, in a window of 9:16
    Pose _authored;
};

/// The lens of a film, or where else a camera can't step back: on a set it would stand in a tree, elsewhere in fog. In an upright
/// window it widens further than any other, so that nobody is cut off at the sides. What that draws out of shape is sky and road.
class FilmLens : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;

private:
    float _plain = 0, _widened = 0; // degrees
};
