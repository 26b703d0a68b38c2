#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <utility>

/// Calls an action once, when it was told of so many frames. The owner says what a frame is.
class FramesToAction {
public:
    FramesToAction(int maxFrame, std::function<void()> action) : _maxFrame(maxFrame), _action(std::move(action)) {}
    virtual ~FramesToAction() = default;

    void NextFrame() {
        if (++_curFrame == _maxFrame) InvokeAction();
    }
    virtual void InvokeAction() { _action(); }
    void Reset() { _curFrame = 0; }
    /// A maximum below the present count is never met before the next Reset.
    void SetMaxFrames(int count) { _maxFrame = count; }

private:
    int _curFrame = 0;
    int _maxFrame;
    std::function<void()> _action;
};

/// The same, again and again.
class RepeatersFramesToAction : public FramesToAction {
public:
    using FramesToAction::FramesToAction;
    void InvokeAction() override {
        Reset(); // first, since the action may throw
        FramesToAction::InvokeAction();
    }
};

/// A routine that is stepped by its owner and yields how many frames it wants to wait: `co_yield 50`.
class FramesRoutine {
public:
    struct promise_type {
        int frames = 0;
        std::exception_ptr error;

        FramesRoutine get_return_object() { return FramesRoutine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() const noexcept { return {}; }
        std::suspend_always final_suspend() const noexcept { return {}; }
        std::suspend_always yield_value(int count) noexcept {
            frames = count;
            return {};
        }
        void return_void() const noexcept {}
        void unhandled_exception() { error = std::current_exception(); }
    };

    FramesRoutine(FramesRoutine&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
    FramesRoutine& operator=(FramesRoutine&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~FramesRoutine() {
        if (_handle) _handle.destroy();
    }

    /// Runs the next step; false when the routine is over.
    bool Advance(int& frames) {
        if (!_handle || _handle.done()) return false;
        _handle.resume();
        if (auto error = std::exchange(_handle.promise().error, nullptr)) std::rethrow_exception(error);
        frames = _handle.promise().frames;
        return !_handle.done();
    }

private:
    explicit FramesRoutine(std::coroutine_handle<promise_type> handle) : _handle(handle) {}
    std::coroutine_handle<promise_type> _handle;
};
