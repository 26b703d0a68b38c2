#pragma once

#include "engine/core/event.h"

class Transform;

/// Offers the game that the platform keeps, once a run: the tutorial level borrows the panel before it begins.
class CloudSaveManager {
public:
    /// Asks for the stored game as soon as the player has signed in. False when that can't be done.
    static bool TryLoad();
    static bool TryInit();
    static bool IsInited();
    /// Whether an answer may still come, for a player who signs in.
    static bool IsAwaited();

    /// Takes the panel into a screen, which has to give it back before it goes.
    static void ConnectTo(Transform& transform);
    /// False when there is nothing to choose. Before the game has begun, the player has to.
    static bool TryShowCloudSave(bool mayLeave = false);
    static void UnConnect();
    static void TryHide();

    static inline Event<> onClickRestore, onClickUseLocalProgres;
};
