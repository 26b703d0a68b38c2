#pragma once

#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "engine/ui/pointers.h"
#include "game/ui/custom_button.h"

#include <algorithm>
#include <optional>

template<class TEnumCategoryType> class ICategories {
public:
    virtual ~ICategories() = default;
    virtual Event<TEnumCategoryType>& onClick() = 0;
    virtual Event<TEnumCategoryType>& onChanging() = 0;
    virtual Event<TEnumCategoryType>& onChanged() = 0;
    virtual TEnumCategoryType Current() const = 0;
    virtual bool IsChanging() const = 0;
    virtual void SimulatePress(TEnumCategoryType category) = 0;
};

/// A row of tabs, one of them selected. A press during a change takes effect after the change; if there were several, only the last
/// one counts.
template<class TEnumCategoryType> class AbstractButtonsCategories : public Component, public ICategories<TEnumCategoryType> {
public:
    Event<TEnumCategoryType>& onClick() override { return _onClick; }
    Event<TEnumCategoryType>& onChanging() override { return _onChanging; }
    Event<TEnumCategoryType>& onChanged() override { return _onChanged; }
    bool IsChanging() const override { return Time::Now() < _changesUntil; }
    virtual void SetCurrent(TEnumCategoryType category) = 0;

    /// Call once, from the owning screen.
    void Init() {
        for (auto& pair : _buttons._keyValuePairs) {
            const TEnumCategoryType category = pair._key;
            pair._value->onClick().Add(*this, [this, category] { SimulatePress(category); });
        }
    }
    CustomButton& GetButtonBy(TEnumCategoryType category) { return *_buttons[category]; }
    void SimulatePress(TEnumCategoryType category) override {
        _onClick(category);
        Choose(category);
    }
    void SwitchState(TEnumCategoryType category) {
        if (IsChanging()) {
            Log::Error("Can't be SwitchState to {} while IsChanging == true", EnumName(category));
            return;
        }
        using States = ButtonStateManager::States;
        CustomButton& chosen = GetButtonBy(category); // first, as this may throw an exception
        _changesUntil = Time::Now() + double(_timeChangingState);
        _next.reset();
        for (auto& pair : _buttons._keyValuePairs) pair._value->StateManager().SwitchState(States::Normal);
        chosen.StateManager().SwitchState(States::Selected);
        SetCurrent(category);
        _onChanging(category);
        Start(EndChange(category));
    }

    FIELDS_OF(Component, _buttons, _timeChangingState)

protected:
    InspectorDictionary<TEnumCategoryType, Ref<CustomButton>> _buttons;

private:
    void Choose(TEnumCategoryType category) {
        if (IsChanging()) _next = category;
        else if (category != this->Current()) SwitchState(category);
    }
    Routine EndChange(TEnumCategoryType category) {
        co_await Seconds(_timeChangingState);
        _changesUntil = 0;
        _onChanged(category);
        co_await Frames(2); // lets a tutorial start first, which may cover the tabs
        const auto next = std::exchange(_next, std::nullopt);
        if (next && std::ranges::count(Pointers::Pressable(), &GetButtonBy(*next).Button().Object()) > 0) Choose(*next);
    }

    float _timeChangingState = 0.4f;
    double _changesUntil = 0; // time at which the current change of tabs ends
    std::optional<TEnumCategoryType> _next;
    Event<TEnumCategoryType> _onClick, _onChanging, _onChanged;
};
