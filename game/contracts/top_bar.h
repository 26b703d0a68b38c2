#pragma once

#include "engine/core/tracked.h"

/// The resources bar above map, garage, launch pad and lobby. It may be absent: its users then go on without it.
class ITopBar {
public:
    virtual ~ITopBar() = default;
    /// Counts to what the player has now. `delayAnim` lets changed counters wait a second before they move.
    virtual void ReInitResources(bool delayAnim) = 0;
    virtual void CheckVIP() = 0;
    virtual void HideKeys() = 0;
    /// In its right corner, for the button that skips a lesson.
    virtual void MakeRoom(bool isNeeded) = 0;
    /// Says that there is no connection, until there is one.
    virtual void ShowNoInternet() = 0;
};
inline Ref<ITopBar>& TopBar() {
    static Ref<ITopBar> owner;
    return owner;
}
