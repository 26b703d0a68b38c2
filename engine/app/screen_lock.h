#pragma once

/// Detects a locked screen on X. The lock grabs the keyboard but leaves the window focused. SDL doesn't report such grabs, since every
/// desktop shortcut causes one for a moment.
namespace ScreenLock {
/// Call this after SDL's video subsystem has been initialized.
void Watch();
/// True when another program has grabbed the keyboard for more than 2 seconds, although the window has the focus.
bool IsOn();
}
