#pragma once

#include "engine/core/event.h"
#include "game/contracts/panels.h"
#include "game/foundation/inspector_map.h"

#include <stdexcept>
#include <utility>
#include <vector>

/// Shows one of several views, selected by its class.
template<class TBaseView> class ViewsManager {
public:
    Event<TBaseView&> onSwitched;

    void AddView(TBaseView& view) { _views.push_back(&view); }
    const std::vector<Ref<TBaseView>>& Views() const { return _views; }
    TBaseView* Current() const { return _current.Get(); }
    void HideAll() {
        for (size_t i = 0; i < _views.size(); ++i) _views[i]->Hide();
    }
    /// Returns the first view that is a `T`, or null.
    template<class T> T* Get() const {
        for (const auto& view : _views)
            if (T* match = dynamic_cast<T*>(view.Get())) return match;
        return nullptr;
    }
    template<class T> T& SwitchTo() {
        HideAll();
        T* view = Get<T>();
        if (!view) throw std::out_of_range("there is no view of that class");
        _current = view;
        view->Show();
        onSwitched(*view);
        return *view;
    }

private:
    std::vector<Ref<TBaseView>> _views;
    Ref<TBaseView> _current;
};

/// Shows one of several views, selected by a key that is set in code.
template<class TEnum> class EnumViewsManager {
public:
    Event<IPanel&> onSwitched;

    void AddView(TEnum key, IPanel& view) {
        for (auto& [known, old] : _views)
            if (known == key) {
                old = &view;
                return;
            }
        _views.emplace_back(key, &view);
    }
    const std::vector<std::pair<TEnum, Ref<IPanel>>>& Views() const { return _views; }
    TEnum CurrentViewType() const { return _current; }
    IPanel& Current() const {
        for (const auto& [key, view] : _views)
            if (key == _current) return *view;
        throw std::out_of_range("there is no view of that kind");
    }
    void HideAll() {
        for (size_t i = 0; i < _views.size(); ++i) _views[i].second->Hide();
    }
    void SwitchTo(TEnum key) {
        HideAll();
        _current = key;
        Current().Show();
        onSwitched(Current());
    }

private:
    std::vector<std::pair<TEnum, Ref<IPanel>>> _views;
    TEnum _current{};
};

/// Shows one of several views, selected by a key that is set in the scene. Unlike the others it updates `Current` only after showing
/// the view, and passes the key to listeners.
template<class TEnum, class TBaseView> class InspectorViewsManager {
public:
    Event<TEnum> onSwitched;

    TBaseView& operator[](TEnum key) { return *_views[key]; }
    auto Keys() const { return _views.Keys(); }
    auto Views() const { return _views.Values(); }
    TEnum CurrentViewType() const { return _current; }
    TBaseView& Current() { return *_views[_current]; }
    void HideAll() {
        for (auto& pair : _views._keyValuePairs) pair._value->Hide();
    }
    void SwitchTo(TEnum key) {
        HideAll();
        _views[key]->Show();
        _current = key;
        onSwitched(key);
    }

    InspectorDictionary<TEnum, Ref<TBaseView>> _views;

    FIELDS(_views)

private:
    TEnum _current{};
};
