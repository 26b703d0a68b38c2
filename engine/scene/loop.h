#pragma once

#include "engine/scene/routine.h"

#include <functional>
#include <memory>

/// Work that comes back every so many seconds for as long as the program runs. It belongs to no scene and counts real time, so
/// neither loads nor a paused game stop it. Loops that are due in the same frame run in the order in which they were started.
class Loop {
public:
    Loop() = default;
    Loop(const Loop&) = delete;
    ~Loop() { Stop(); }

    /// The first pass runs before this returns, each further one so many seconds after the last. What a pass throws is logged,
    /// and the loop goes on. Throws when the loop runs already.
    void Start(float seconds, std::function<void()> pass);
    /// Also from inside a pass, which is the last one then.
    void Stop();
    bool IsRunning() const;

private:
    static Routine Repeat(float seconds, std::function<void()> pass, std::shared_ptr<bool> goesOn);

    std::weak_ptr<bool> _goesOn; // the routine has it
    RoutineHandle _routine;
};
