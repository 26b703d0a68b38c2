#pragma once

#include "engine/scene/routine.h"

#include <functional>
#include <memory>

/// Repeats a task at a fixed interval. It belongs to no scene and runs in real time, so neither loading a scene nor pausing the game
/// stops it. Tasks that are due in the same frame run in the order in which they were started.
class RepeatingTask {
public:
    RepeatingTask() = default;
    RepeatingTask(const RepeatingTask&) = delete;
    ~RepeatingTask() { Stop(); }

    /// Calls `pass` immediately, and then every `seconds`. Exceptions thrown by `pass` are logged, and the task continues. Throws if
    /// the task is already running.
    void Start(float seconds, std::function<void()> pass);
    /// Ends the task. If `pass` itself calls this, that call of `pass` still runs to its end.
    void Stop();
    bool IsRunning() const;

private:
    static Routine Repeat(float seconds, std::function<void()> pass, std::shared_ptr<bool> goesOn);

    std::weak_ptr<bool> _goesOn; // owned by the routine; false ends the task
    RoutineHandle _routine;
};
