#pragma once

#include "engine/core/event.h"
#include "engine/scene/scenes.h"

#include <algorithm>
#include <string>
#include <vector>

/// Instances of a template under one parent: the items of a list. The template is an object of the scene (usually inactive) or a file.
template<class T> class IerarchyItems {
public:
    T& CreateNewItem() {
        const SceneObject* original = _template ? &_template->Object() : Templates::Find(_templateFile);
        if (!original) throw std::runtime_error("a list has no template");
        SceneObject& made = Templates::Copy(*original, _placeHolder.Get());
        made.SetActive(true);
        _instantietedItemsInPlaceHolder.push_back(made.template Get<T>());
        return *_instantietedItemsInPlaceHolder.back();
    }
    void DestroyAt(int index) {
        const Ref<T> item = _instantietedItemsInPlaceHolder.at(size_t(index));
        _instantietedItemsInPlaceHolder.erase(_instantietedItemsInPlaceHolder.begin() + index);
        if (item) item->Object().Destroy();
    }
    void DestroyAll() {
        while (!_instantietedItemsInPlaceHolder.empty()) DestroyAt(0);
    }
    int IndexOf(const T& item) const {
        const auto found = std::ranges::find_if(_instantietedItemsInPlaceHolder, [&](const Ref<T>& each) { return each == &item; });
        return found == _instantietedItemsInPlaceHolder.end() ? -1 : int(found - _instantietedItemsInPlaceHolder.begin());
    }
    int CountInstantieted() const { return int(_instantietedItemsInPlaceHolder.size()); }
    const std::vector<Ref<T>>& InstantietedItemsInPlaceHolder() const { return _instantietedItemsInPlaceHolder; }
    /// The list itself, not a copy: don't iterate over it while destroying items.
    std::vector<Ref<T>>& GetAllElements() { return _instantietedItemsInPlaceHolder; }
    Transform& PlaceHolder() const { return *_placeHolder; }

    Ref<Transform> _placeHolder;
    Ref<T> _template;
    std::string _templateFile;

    FIELDS(_placeHolder, _template, _templateFile)

private:
    std::vector<Ref<T>> _instantietedItemsInPlaceHolder;
};

/// One row of elements that are created from a template.
template<class T> class UIElementsVizualizerLine : public Component {
public:
    Event<T&> onGeneratedElement;

    T& CreateNewVizualizedElement() {
        T& item = _ierarchyItems.CreateNewItem();
        onGeneratedElement(item);
        return item;
    }
    const std::vector<Ref<T>>& Elements() const { return _ierarchyItems.InstantietedItemsInPlaceHolder(); }
    int IndexOf(const T& element) const { return _ierarchyItems.IndexOf(element); }
    T& GetByIndex(int index) const { return *Elements().at(size_t(index)); }
    void DestroyAll() { _ierarchyItems.DestroyAll(); }
    /// Fires `onGeneratedElement` again for every element, so that listeners refill them.
    void Refresh() {
        for (size_t i = 0; i < Elements().size(); ++i) onGeneratedElement(*Elements()[i]);
    }

    IerarchyItems<T> _ierarchyItems;

    FIELDS_OF(Component, _ierarchyItems)
};

/// Rows of limited length.
template<class TLine, class TElement> class UIElementsVizualizerLines : public Tracked {
public:
    Event<TElement&> onGeneratedElmenent;
    Event<> onDestroyedAll, onRefresh;

    explicit UIElementsVizualizerLines(int maxElementsInLine) : MAX_ELEMENTS_IN_LINE(maxElementsInLine) {}

    TLine& CreateNewLine() {
        TLine& line = _ierarchyItemsLines.CreateNewItem();
        line.onGeneratedElement.Add(*this, [this](TElement& element) { onGeneratedElmenent(element); });
        return line;
    }
    TElement& CreateNewVizualizedElement() {
        const auto& lines = Lines();
        TLine& line = !lines.empty() && int(lines.back()->Elements().size()) < MAX_ELEMENTS_IN_LINE ? *lines.back() : CreateNewLine();
        return line.CreateNewVizualizedElement();
    }
    const std::vector<Ref<TLine>>& Lines() const { return _ierarchyItemsLines.InstantietedItemsInPlaceHolder(); }
    /// All elements, row by row.
    std::vector<Ref<TElement>> Elements() const {
        std::vector<Ref<TElement>> all;
        for (const auto& line : Lines()) all.insert(all.end(), line->Elements().begin(), line->Elements().end());
        return all;
    }
    int IndexOf(const TElement& element) const {
        const int line = IndexLineOf(element);
        return line < 0 ? -1 : line * MAX_ELEMENTS_IN_LINE + Lines()[size_t(line)]->IndexOf(element);
    }
    int IndexLineOf(const TElement& element) const {
        const auto found = std::ranges::find_if(Lines(), [&](const Ref<TLine>& line) { return line->IndexOf(element) >= 0; });
        return found == Lines().end() ? -1 : int(found - Lines().begin());
    }
    TLine* GetLineContains(const TElement& element) const {
        const int line = IndexLineOf(element);
        return line < 0 ? nullptr : Lines()[size_t(line)].Get();
    }
    TElement& GetByIndex(int index) const { return Lines().at(size_t(index / MAX_ELEMENTS_IN_LINE))->GetByIndex(index % MAX_ELEMENTS_IN_LINE); }
    void DestroyAll() {
        for (const auto& line : Lines()) line->DestroyAll();
        _ierarchyItemsLines.DestroyAll();
        onDestroyedAll();
    }
    void Refresh() {
        for (const auto& line : Lines()) line->Refresh();
        onRefresh();
    }

    IerarchyItems<TLine> _ierarchyItemsLines;
    const int MAX_ELEMENTS_IN_LINE;
};
