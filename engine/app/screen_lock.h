#pragma once

/// Detects a locked screen on X. The lock grabs the keyboard but leaves the window its focus, and SDL doesn't report that, since every
/// shortcut of the desktop does the same for a moment.
namespace ScreenLock {
/// Call it once SDL's video is initialized.
void Watch();
/// True when another program has grabbed the keyboard for more than 2 seconds, although the window has the focus.
bool IsOn();
}
