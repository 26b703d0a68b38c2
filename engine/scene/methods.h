#pragma once

#include "engine/core/fields.h"

#include <string>
#include <string_view>
#include <type_traits>

/// A call of a method by name, with no argument or with one given as text.
class MethodCall {
public:
    explicit MethodCall(std::string_view name, std::string_view argument = {}, bool checkOnly = false)
        : name(name), argument(argument), checkOnly(checkOnly) {}

    const std::string_view name;
    const std::string_view argument;
    const bool checkOnly; ///< only checks whether the method exists

    /// Calls `function` if `method` is the requested name; returns whether it is.
    template<class T, class Owner, class Result> bool operator()(std::string_view method, T* target, Result (Owner::*function)()) {
        if (method != name) return false;
        if (!checkOnly) (target->*function)();
        return true;
    }
    template<class T, class Owner, class Result, class Argument>
    bool operator()(std::string_view method, T* target, Result (Owner::*function)(Argument)) {
        if (method != name) return false;
        std::remove_cvref_t<Argument> value{};
        Read(&value, TypeOf<std::remove_cvref_t<Argument>>());
        if (!checkOnly) (target->*function)(value);
        return true;
    }

private:
    /// Converts the argument to bool, int, float, string or enum. Throws if it doesn't fit.
    void Read(void* value, const Type& type) const;
};

#define METHODS_TRY(method) call(#method, this, &std::remove_pointer_t<decltype(this)>::method) ||

/// Lists the methods that can be called by name, for example by buttons in scene files. `Base` is the direct base class.
#define METHODS_OF(Base, ...)                                                                                                                        \
public:                                                                                                                                              \
    bool TryCall(MethodCall& call) override { return FIELDS_EXPAND(FIELDS_EACH(METHODS_TRY, __VA_ARGS__)) Base::TryCall(call); }
