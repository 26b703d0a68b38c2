#pragma once

/// On X a locked screen takes the keyboard but leaves the window its focus. The window's library keeps silent about that, as each of the
/// desktop's shortcuts does it too, for a moment.
namespace ScreenLock {
/// Call it once there is a display.
void Watch();
/// Whether the keyboard has been somebody else's for seconds, although the window has the focus.
bool IsOn();
}
