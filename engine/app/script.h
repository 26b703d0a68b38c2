#pragma once

#include "engine/scene/routine.h"

#include <string>

/// Does what a player would do at the screen, step by step: "wait 1; press ButtonStart; key Up 0.5; shot garage.png".
///
///     press NAME      taps a button, as soon as it can be pressed; gives up after 10 seconds
///     tap X,Y         touches the picture there: pixels from its upper left corner
///     key KEY [TIME]  holds a key for so many seconds
///     type TEXT       types into the field that has the keyboard
///     wait TIME       real seconds
///     shot FILE.png   saves the picture
///     quit
///
/// What can't be done is logged, and the next step follows.
Routine FollowScript(std::string script);
