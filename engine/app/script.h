#pragma once

#include "engine/scene/routine.h"

#include <string>

/// Plays the game as a player would, step by step: "wait 1; press ButtonStart; key Up 0.5; shot garage.png".
///
///     press NAME      taps a button as soon as it can be pressed; gives up after 10 seconds. As a touch if the last input was one
///     tap X,Y [TIME]  clicks at a point, or holds the mouse there: pixels from the upper left corner of the frame
///     touch X,Y [TIME]  the same with a finger
///     drag X,Y X,Y [TIME]  moves a finger from one point to another
///     key KEY [TIME]  holds a key for TIME seconds
///     type TEXT       types into the text field that has the focus
///     wait TIME       waits for TIME real seconds
///     shot FILE.png   saves a frame
///     film NAME TIME  saves a frame every TIME seconds from here on: NAME_0012.50.png; 0 ends it
///     listen FILE     logs every sound played from here on, loops with a `~`; without a file it ends
///     open SCENE      loads a scene or level in place of the current one
///     seed N          seeds the random number generator
///     quit
///
/// A step that fails is logged, and the next one follows.
Routine FollowScript(std::string script);

/// Adds a step to the scripts; the next step waits until its routine has ended. Always returns true, so that it can initialize a
/// static, like `Frame::On`.
bool AddScriptStep(std::string name, Routine (*work)(std::string what));
