#pragma once

#include "engine/core/event.h"
#include "engine/scene/routine.h"

/// A countdown in real time, with a fixed tick. Doesn't belong to a scene, and runs on while the game is paused.
class Timer : public Tracked {
public:
    explicit Timer(int millisecondsDeltaTick) : _millisecondsDeltaTick(millisecondsDeltaTick) {}
    ~Timer() override { Stop(); }

    /// Raises the first tick before it returns, so add listeners first. Logs an error if already running.
    void Run(float seconds);
    /// Stops without another tick and without `onEnd`.
    void Stop();
    void End();
    bool IsRunned() const { return _isRunned; }

    Event<int> onTick; ///< argument: milliseconds left; may be negative in the last tick
    Event<> onEnd;     ///< raised one tick after the last `onTick`; a listener may run the timer again

private:
    Routine DoAsync(int remaining, int run);

    int _millisecondsDeltaTick;
    bool _isRunned = false;
    int _run = 0;
};
