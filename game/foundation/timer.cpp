#include "game/foundation/timer.h"

#include "engine/core/log.h"
#include "engine/core/math.h"

void Timer::Run(float seconds) {
    if (_isRunned) {
        Log::Error("Timer Can not Run when: IsRunned == true");
        return;
    }
    _isRunned = true;
    Routines::Start(nullptr, DoAsync(ToInt(seconds * 1000.0f), ++_run));
}

void Timer::Stop() {
    _isRunned = false;
    ++_run;
}

void Timer::End() {
    Stop();
    onEnd();
}

Routine Timer::DoAsync(int remaining, int run) {
    const Ref<Timer> self = this;
    const auto isCurrent = [&] { return self && self->_run == run; };
    while (remaining > 0) {
        remaining -= _millisecondsDeltaTick;
        try {
            onTick(remaining);
        } catch (const std::exception& error) {
            Log::Error("A timer's listener: {}", error.what());
        }
        if (!isCurrent()) co_return;
        co_await RealSeconds(float(_millisecondsDeltaTick) / 1000);
        if (!isCurrent()) co_return;
    }
    End();
}
