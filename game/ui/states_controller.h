#pragma once

#include "engine/animation/animator.h"

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

/// One of several states in which a widget can be shown.
class AbstractAnimState {
public:
    virtual ~AbstractAnimState() = default;
    virtual void Do(Animator& animator, bool state) const = 0;
};

/// A state that is shown by setting a flag of the animator.
class AnimState : public AbstractAnimState {
public:
    explicit AnimState(std::string_view parameter) : _paramHash(NameId(parameter)) {}
    explicit AnimState(uint32_t paramHash) : _paramHash(paramHash) {}
    void Do(Animator& animator, bool state) const override { animator.SetBool(_paramHash, state); }

private:
    uint32_t _paramHash;
};

/// The state in which no flag is set.
class NoneAnimState : public AbstractAnimState {
public:
    void Do(Animator&, bool) const override {}
};

template<class TStatesEnum> class IStatesController {
public:
    virtual ~IStatesController() = default;
    virtual Event<TStatesEnum>& onChenged() = 0;
    virtual TStatesEnum CurrentState() const = 0;
    virtual void DoState(TStatesEnum state) = 0;
};

/// Switches a widget between its states. The widget stays unchanged until the first call of `DoState`.
template<class TStatesEnum> class StatesController : public IStatesController<TStatesEnum> {
public:
    using States = std::vector<std::pair<TStatesEnum, std::shared_ptr<const AbstractAnimState>>>;

    explicit StatesController(States states) : _animStates(std::move(states)) {}

    Event<TStatesEnum>& onChenged() override { return _onChenged; }
    TStatesEnum CurrentState() const override { return _current; }
    void DoState(TStatesEnum state) override {
        _current = state;
        for (const auto& [other, look] : _animStates) look->Do(*_animator, false);
        for (const auto& [other, look] : _animStates)
            if (other == state) {
                look->Do(*_animator, true);
                _onChenged(state);
                return;
            }
        throw std::out_of_range("the widget has no such state");
    }

    Ref<Animator> _animator;

    FIELDS(_animator)

private:
    States _animStates;
    TStatesEnum _current{};
    Event<TStatesEnum> _onChenged;
};
