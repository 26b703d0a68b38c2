#pragma once

#include "engine/core/event.h"

class Transform;

/// Lets the player choose between the saved game on this device and the cloud save, the copy in their account. There is only one panel
/// for this, which screens attach to themselves while they need it.
class CloudSaveManager {
public:
    /// Starts to read the cloud save. Returns false unless the player is signed in.
    static bool TryLoad();
    static bool TryInit();
    static bool IsInited();
    /// Whether the cloud save may still arrive: it hasn't been read yet, and the last sign-in hasn't failed.
    static bool IsAwaited();

    /// Attaches the panel to a screen, which has to call `UnConnect` before it is destroyed.
    static void ConnectTo(Transform& transform);
    /// Shows the panel. Returns false when there is no cloud save to choose. Unless `mayLeave` is set, the player has to choose one of
    /// the two games before they can close the panel.
    static bool TryShowCloudSave(bool mayLeave = false);
    static void UnConnect();
    static void TryHide();

    static inline Event<> onClickRestore, onClickUseLocalProgres;
};
