#include "engine/scene/routine.h"

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/time.h"

#include <algorithm>
#include <vector>

struct RoutineState {
    std::coroutine_handle<RoutinePromise> handle;
    const Component* owner = nullptr; // only compared, never dereferenced
    Ref<const Component> alive;
    Wait wait;
    double until = 0; // when the wait ends: a frame number or seconds, depending on `wait`
    bool over = false;
    bool stepping = false;

    ~RoutineState() {
        if (handle) handle.destroy();
    }
};

namespace {
std::vector<std::shared_ptr<RoutineState>>& All() {
    static std::vector<std::shared_ptr<RoutineState>> all;
    return all;
}

void End(RoutineState& state) {
    state.over = true;
    if (state.stepping || !state.handle) return; // a running coroutine can't be destroyed; `Step` does that when it returns
    std::exchange(state.handle, {}).destroy();
}

void Step(const std::shared_ptr<RoutineState>& state) {
    state->stepping = true;
    state->handle.resume();
    state->stepping = false;
    if (state->over || state->handle.done()) End(*state);
}

bool IsDue(const RoutineState& state) {
    switch (state.wait.what) {
    case Wait::For::Frames: return Time::FrameCount() >= state.until;
    case Wait::For::GameTime: return Time::Now() >= state.until - 1e-6 && Time::Delta() > 0;
    case Wait::For::RealTime: return Time::RealNow() >= state.until - 1e-6;
    case Wait::For::Condition: return Time::FrameCount() >= state.until && state.wait.condition();
    case Wait::For::Routine: return !state.wait.routine || state.wait.routine->over;
    }
    return true;
}
}

void Wait::await_suspend(std::coroutine_handle<RoutinePromise> handle) {
    RoutineState& state = *handle.promise().state;
    switch (what) {
    case For::Frames: state.until = Time::FrameCount() + std::max(1.0, amount); break;
    case For::GameTime:
        if (amount <= 0) what = For::Frames;
        state.until = amount <= 0 ? Time::FrameCount() + 1 : Time::Now() + amount;
        break;
    case For::RealTime:
        if (amount <= 0) what = For::Frames;
        state.until = amount <= 0 ? Time::FrameCount() + 1 : Time::RealNow() + amount;
        break;
    case For::Condition: state.until = Time::FrameCount() + 1; break;
    case For::Routine: break;
    }
    state.wait = std::move(*this);
}

void RoutinePromise::unhandled_exception() {
    try {
        throw;
    } catch (const std::exception& error) {
        const Component* owner = state->alive.Get();
        Log::Error("A routine of \"{}\": {}", owner ? owner->Name() : "nobody", error.what());
    }
}

Routine::~Routine() {
    if (_handle) _handle.destroy();
}

void RoutineHandle::Stop() {
    if (_state) End(*_state);
}
bool RoutineHandle::IsRunning() const { return _state && !_state->over; }

namespace Routines {
RoutineHandle Start(Component* owner, Routine routine) {
    if (owner && (!owner->IsAlive() || !owner->Object().IsActive())) {
        Log::Error("\"{}\" is switched off and can't start a routine", owner->IsAlive() ? owner->Name() : "something destroyed");
        return {};
    }
    auto state = std::make_shared<RoutineState>();
    state->handle = routine.Release();
    state->handle.promise().state = state;
    state->owner = owner;
    state->alive = owner;
    All().push_back(state);
    Step(state);
    return RoutineHandle(state);
}

void StopAllOf(const Component& owner) {
    auto& all = All();
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i]->owner == &owner && !all[i]->over) {
            const auto state = all[i];
            End(*state);
        }
}

void Run() {
    auto& all = All();
    for (size_t i = 0, count = all.size(); i < count; ++i) {
        if (all[i]->over) continue;
        const auto state = all[i];
        bool due = true;
        state->stepping = true; // keeps the routine alive while its condition runs, which may stop the routine
        try {
            due = IsDue(*state);
        } catch (const std::exception& error) {
            Log::Error("What a routine waits for: {}", error.what());
            state->over = true;
        }
        state->stepping = false;
        if (state->over) End(*state);
        else if (due) Step(state);
    }
    std::erase_if(all, [](const auto& state) { return state->over; });
}

int Count() {
    return int(std::count_if(All().begin(), All().end(), [](const auto& state) { return !state->over; }));
}

void Clear() {
    const auto all = std::move(All());
    All().clear();
    for (const auto& state : all) End(*state);
}
}
