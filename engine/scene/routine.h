#pragma once

#include "engine/core/tracked.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

class Component;
class Routine;
class RoutineHandle;

/// What a routine waits for. Create one with the functions below, or by awaiting a RoutineHandle.
struct Wait {
    enum class For { Frames, GameTime, RealTime, Condition, Routine };

    For what = For::Frames;
    double amount = 1; // frames or seconds
    std::function<bool()> condition;
    std::shared_ptr<struct RoutineState> routine;

    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<struct RoutinePromise> handle);
    void await_resume() const noexcept {}
};

inline Wait NextFrame() { return {}; }
inline Wait Frames(int count) { return {Wait::For::Frames, double(count)}; }
/// Waits for a duration of game time, which stands still while the time scale is 0. If `seconds` is 0 or less, waits for the next
/// frame.
inline Wait Seconds(float seconds) { return {Wait::For::GameTime, seconds}; }
inline Wait RealSeconds(float seconds) { return {Wait::For::RealTime, seconds}; }
/// Waits until the condition is true. Checks it once per frame, starting with the next frame. The condition may refer to the routine's
/// own variables: Until([&] { ... }).
template<class Condition> Wait Until(Condition&& condition) {
    static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_destructible_v<std::remove_cvref_t<Condition>>,
                  "g++ 12 destroys a lambda that is written inside co_await twice: capture with [&], or give it a name first");
    return {Wait::For::Condition, 0, std::forward<Condition>(condition)};
}

/// A handle to stop a routine or wait for it. Using it after the routine has ended is harmless.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineState> state) : _state(std::move(state)) {}

    void Stop();
    bool IsRunning() const;
    /// `co_await handle` waits until that routine has ended or been stopped.
    Wait operator co_await() const { return {Wait::For::Routine, 0, {}, _state}; }

private:
    std::shared_ptr<RoutineState> _state;
};

/// The return type of a coroutine that runs over several frames: it can co_await the waits above. Start it with `Component::Start`,
/// which runs it up to its first wait. Pass arguments by value and never capture by reference, since they have to outlive the waits.
class [[nodiscard]] Routine {
public:
    using promise_type = RoutinePromise;

    explicit Routine(std::coroutine_handle<RoutinePromise> handle) : _handle(handle) {}
    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
    Routine(const Routine&) = delete;
    ~Routine();

    std::coroutine_handle<RoutinePromise> Release() { return std::exchange(_handle, {}); }

private:
    std::coroutine_handle<RoutinePromise> _handle;
};

struct RoutinePromise {
    std::shared_ptr<RoutineState> state;

    Routine get_return_object() { return Routine(std::coroutine_handle<RoutinePromise>::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const noexcept {}
    void unhandled_exception(); // logged; ends only this routine
};

namespace Routines {
/// If `owner` is null, the routine runs until it ends by itself or is stopped by its handle.
RoutineHandle Start(Component* owner, Routine routine);
void StopAllOf(const Component& owner);
/// Resumes all routines whose wait is over. Called once per frame.
void Run();
/// Returns the number of running routines.
int Count();
void Clear();
}
