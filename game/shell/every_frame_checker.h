#pragma once

#include "game/foundation/instances.h"

/// Runs through the whole game once start-up has begun it: tells of each frame and step, and opens gift boxes whose time is up.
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

/// Tells once that the program ends.
class OnApplicationQuitChecker : public DontDestroyOnLoadInstance<OnApplicationQuitChecker> {
public:
    static Event<>& onQuit() { return Instance()._onQuit; }

    FIELDS_OF(DontDestroyOnLoadInstance<OnApplicationQuitChecker>)

protected:
    void OnQuit() override { Tell(); }
    void OnDestroyed() override { Tell(); }

private:
    void Tell();

    Event<> _onQuit;
    bool _isQuited = false;
};

/// The last scene: it waits half a second and ends the program.
class ExitSceneScr : public Component {
    void OnFirstFrame() override;
    FIELDS_OF(Component)

private:
    Routine Leave();
};
