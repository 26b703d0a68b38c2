#pragma once

#include "engine/scene/routine.h"

#include <string>

/// Does what a player would do at the screen, step by step: "wait 1; press ButtonStart; key Up 0.5; shot garage.png".
///
///     press NAME      taps a button, as soon as it can be pressed; gives up after 10 seconds. Fingers do it when they were used last
///     tap X,Y [TIME]  clicks the picture there, or holds the mouse: pixels from its upper left corner
///     touch X,Y [TIME]  the same with a finger
///     drag X,Y X,Y [TIME]  leads a finger from one place to another
///     key KEY [TIME]  holds a key for so many seconds
///     type TEXT       types into the field that has the keyboard
///     wait TIME       real seconds
///     shot FILE.png   saves the picture
///     film NAME TIME  from now on saves one every so many seconds: NAME_0012.50.png; 0 ends it
///     listen FILE     from now on writes down what one hears, loops with a `~`; without a file it ends
///     open SCENE      or a level, in place of what is loaded
///     seed N          sets the chance
///     quit
///
/// What can't be done is logged, and the next step follows.
Routine FollowScript(std::string script);

/// A step of the game's own. The script goes on when its routine has ended. Always true, as `Frame::On`.
bool AddScriptStep(std::string name, Routine (*work)(std::string what));
