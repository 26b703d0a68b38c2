#pragma once

#include "engine/core/tracked.h"

/// The resource bar at the top of the map, garage, launch pad and lobby. It is null in scenes without one, and callers have to check
/// for that.
class ITopBar {
public:
    virtual ~ITopBar() = default;
    /// Makes the numbers count up or down to what the player has now. With `delayAnim`, they start a second later.
    virtual void ReInitResources(bool delayAnim) = 0;
    virtual void CheckVIP() = 0;
    virtual void HideKeys() = 0;
    /// Frees the bar's right corner for the button that skips a tutorial lesson.
    virtual void MakeRoomForTutorial(bool isNeeded) = 0;
    /// Shows a notice that there is no connection, until there is one.
    virtual void ShowNoInternet() = 0;
};
inline Ref<ITopBar>& TopBar() {
    static Ref<ITopBar> owner;
    return owner;
}
