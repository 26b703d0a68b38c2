#pragma once

#include "engine/core/event.h"
#include "engine/scene/routine.h"

/// Counts real time down by a fixed tick. Belongs to no scene; the game's pause doesn't stop it.
class Timer : public Tracked {
public:
    explicit Timer(int millisecondsDeltaTick) : _millisecondsDeltaTick(millisecondsDeltaTick) {}
    ~Timer() override { Stop(); }

    /// The first tick is raised before this returns, so add listeners first. Refused while running.
    void Run(float seconds);
    /// No further tick and no end.
    void Stop();
    void End();
    bool IsRunned() const { return _isRunned; }

    Event<int> onTick; ///< the milliseconds left; below 0 when the time was no whole number of ticks
    Event<> onEnd;     ///< one tick after the last one; may run the timer again

private:
    Routine DoAsync(int remaining, int run);

    int _millisecondsDeltaTick;
    bool _isRunned = false;
    int _run = 0;
};
