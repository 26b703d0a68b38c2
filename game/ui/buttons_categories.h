#pragma once

#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "engine/ui/pointers.h"
#include "game/shell/game_funcs.h"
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

/// A row of tabs, one chosen. While the choice is changing, the last press waits for its end.
template<class TEnumCategoryType> class AbstractButtonsCategories : public Component, public ICategories<TEnumCategoryType> {
public:
    Event<TEnumCategoryType>& onClick() override { return _onClick; }
    Event<TEnumCategoryType>& onChanging() override { return _onChanging; }
    Event<TEnumCategoryType>& onChanged() override { return _onChanged; }
    bool IsChanging() const override { return Time::Now() < _changesUntil; }
    virtual void SetCurrent(TEnumCategoryType category) = 0;

    /// Once, by the owning screen.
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
        CustomButton& chosen = GetButtonBy(category); // without one nothing changes
        _changesUntil = Time::Now() + double(_timeChangingState);
        _next.reset();
        for (auto& pair : _buttons._keyValuePairs) pair._value->StateManager().SwitchState(States::Normal);
        chosen.StateManager().SwitchState(States::Selected);
        SetCurrent(category);
        _onChanging(category);
        const Ref<AbstractButtonsCategories> self = this;
        GameFuncs::Instance().DoActionAfterTime(_timeChangingState, [self, category] {
            if (self) self->EndChange(category);
        });
    }

    FIELDS_OF(Component, _buttons, _timeChangingState)

protected:
    InspectorDictionary<TEnumCategoryType, Ref<CustomButton>> _buttons;

private:
    void Choose(TEnumCategoryType category) {
        if (IsChanging()) _next = category;
        else if (category != this->Current()) SwitchState(category);
    }
    void EndChange(TEnumCategoryType category) {
        _changesUntil = 0;
        _onChanged(category);
        if (!_next) return;
        GameFuncs::Instance().DoActionAfterFrame(2, [self = Ref(this)] { // a lesson that begins now may lie over the tabs
            const auto next = self ? std::exchange(self->_next, std::nullopt) : std::nullopt;
            if (next && std::ranges::count(Pointers::Pressable(), &self->GetButtonBy(*next).Button().Object()) > 0) self->Choose(*next);
        });
    }

    float _timeChangingState = 0.4f;
    double _changesUntil = 0; // a new scene, also one on top, drops what would end it
    std::optional<TEnumCategoryType> _next;
    Event<TEnumCategoryType> _onClick, _onChanging, _onChanged;
};
