#pragma once

#include "engine/core/enums.h"
#include "game/foundation/frames_to_action.h"

#include <optional>

/// Runs a routine that waits in frames; drivers think this way.
class FramesCoroutineHandler {
public:
    CLASS_ENUM(State, UnStarted, Running, RunningWaitFrames, Paused, Stoped, End)

    explicit FramesCoroutineHandler(FramesRoutine routine) : _cor(std::move(routine)) {}

    /// Going on after a pause drops the rest of a wait. Throws once it was stopped.
    void Run();
    void Pause();
    /// For good. May be called by the routine itself.
    void Stop();
    /// One frame. False when the routine doesn't run, or has just ended.
    bool NextFrame();
    bool IsRunning() const { return _curState == State::Running || _curState == State::RunningWaitFrames; }

private:
    std::optional<FramesRoutine> _cor;
    FramesToAction _framesToAction{0, [this] { _curState = State::Running; }};
    State _curState = State::UnStarted;
    bool _isStepping = false;

public:
    FramesCoroutineHandler(const FramesCoroutineHandler&) = delete;
};
