#pragma once

#include "engine/scene/routine.h"

#include <memory>
#include <optional>
#include <utility>

/// The future result of a service's call, for a routine to wait for:
///
///     Answer<bool> written;
///     GameServices::Commit(game, update, bytes, written.Taker());
///     co_await written;
///     if (!*written) ...
template<class T> class Answer {
public:
    /// Returns the callback for the service. Calling it after the routine has ended is harmless.
    auto Taker() const {
        return [told = _told](T answer) { *told = std::move(answer); };
    }
    Wait operator co_await() const {
        return {Wait::For::Condition, 0, [told = _told] { return told->has_value(); }};
    }
    T& operator*() const { return _told->value(); }
    T* operator->() const { return &_told->value(); }

private:
    std::shared_ptr<std::optional<T>> _told = std::make_shared<std::optional<T>>();
};
