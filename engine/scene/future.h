#pragma once

#include "engine/scene/routine.h"

#include <memory>
#include <optional>
#include <utility>

/// The result of a call to a service, which a routine can wait for:
///
///     Future<bool> written;
///     GameServices::Commit(game, update, bytes, written.Callback());
///     co_await written;
///     if (!*written) ...
template<class T> class Future {
public:
    /// Returns the callback for the service. Calling it after the routine has ended is harmless.
    auto Callback() const {
        return [result = _result](T value) { *result = std::move(value); };
    }
    Wait operator co_await() const {
        return {Wait::For::Condition, 0, [result = _result] { return result->has_value(); }};
    }
    T& operator*() const { return _result->value(); }
    T* operator->() const { return &_result->value(); }

private:
    std::shared_ptr<std::optional<T>> _result = std::make_shared<std::optional<T>>();
};
