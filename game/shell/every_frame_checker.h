#pragma once

#include "game/foundation/instances.h"

/// Runs from start-up until the game quits. Raises an event in each frame and each physics step, and unlocks gift boxes whose time is
/// up.
class EveryFrameChecker : public DontDestroyOnLoadInstance<EveryFrameChecker> {
public:
    Event<> onUpdate, onFixedUpdate;

    void Run() { _isRunned = true; }
    void Stop() { _isRunned = false; }
    bool IsRunned() const { return _isRunned; }

    FIELDS_OF(DontDestroyOnLoadInstance<EveryFrameChecker>)

protected:
    void OnFrame() override;
    void OnStep() override;

private:
    bool _isRunned = false;
};

/// Raises an event once when the game quits.
class OnApplicationQuitChecker : public DontDestroyOnLoadInstance<OnApplicationQuitChecker> {
public:
    static Event<>& onQuit() { return Instance()._onQuit; }

    FIELDS_OF(DontDestroyOnLoadInstance<OnApplicationQuitChecker>)

protected:
    void OnQuit() override { NotifyOnce(); }
    void OnDestroyed() override { NotifyOnce(); }

private:
    void NotifyOnce();

    Event<> _onQuit;
    bool _isQuited = false;
};

/// Runs the last scene: waits half a second, then quits.
class ExitSceneScr : public Component {
    void OnFirstFrame() override;
    FIELDS_OF(Component)

private:
    Routine Leave();
};
