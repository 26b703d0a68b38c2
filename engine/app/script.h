#pragma once

#include "engine/scene/routine.h"

#include <string>

/// Plays the game as a player would, step by step: "wait 1; press BtnStart; key Up 0.5; shot garage.png".
///
///     press NAME      taps a button once it can be pressed, with a finger if the last input was a touch; gives up after 10 seconds
///     tap X,Y [TIME]  clicks at a point, or holds the mouse there: pixels from the upper left corner of the frame
///     touch X,Y [TIME]  the same with a finger
///     drag X,Y X,Y [TIME]  moves a finger from one point to another
///     key KEY [TIME]  holds a key for TIME seconds
///     type TEXT       types into the text field that has the focus
///     wait TIME       waits for TIME real seconds
///     shot FILE.png   saves a frame
///     film NAME TIME  saves a frame every TIME seconds from here on: NAME_0012.50.png; a TIME of 0 stops this
///     listen FILE     lists every sound played from here on in FILE, with a `~` after loops; without FILE, stops this
///     open SCENE      loads a scene or level in place of the current one
///     seed N          seeds the random number generator
///     quit
///
/// A step that fails is logged, and the next one follows.
Routine FollowScript(std::string script);

/// Defines a new kind of step, called `name`. The next step of a script waits until the routine `work` has ended. Always returns true,
/// so that a source file can add a step at startup, as with `Frame::AddCallback`.
bool AddScriptStep(std::string name, Routine (*work)(std::string what));
