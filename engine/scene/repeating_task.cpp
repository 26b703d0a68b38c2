#include "engine/scene/repeating_task.h"

#include "engine/core/log.h"

#include <stdexcept>

void RepeatingTask::Start(float seconds, std::function<void()> pass) {
    if (IsRunning()) throw std::logic_error("the loop runs already");
    const auto goesOn = std::make_shared<bool>(true);
    _goesOn = goesOn;
    const RoutineHandle routine = Routines::Start(nullptr, Repeat(seconds, std::move(pass), goesOn));
    if (_goesOn.lock() == goesOn) _routine = routine; // otherwise `pass` has already stopped or restarted the task
}

void RepeatingTask::Stop() {
    if (const auto goesOn = _goesOn.lock()) *goesOn = false;
    _goesOn.reset();
    std::exchange(_routine, {}).Stop();
}

bool RepeatingTask::IsRunning() const {
    const auto goesOn = _goesOn.lock();
    return goesOn && *goesOn;
}

Routine RepeatingTask::Repeat(float seconds, std::function<void()> pass, std::shared_ptr<bool> goesOn) {
    while (*goesOn) {
        try {
            pass();
        } catch (const std::exception& error) {
            Log::Error("A pass of a loop: {}", error.what());
        }
        if (*goesOn) co_await RealSeconds(seconds);
    }
}
