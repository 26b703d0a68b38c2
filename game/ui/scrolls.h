#pragma once

#include "engine/ui/scroll.h"
#include "game/foundation/inspector_map.h"
#include "game/foundation/multy_enums.h"

#include <functional>

/// Scrolls a list to an entry.
class ScrollSystem : public Component {
public:
    CLASS_ENUM(Pivot, Top, Center, Bottom)
    CLASS_ENUM(ScrollingType, Horizontal, Vertical)

    Event<> OnBeginDrag;
    /// `offsetY`: additional units to scroll down. Vertical lists only.
    void ScrollTo(const Widget& target, Pivot toPivotTarger, ScrollingType scrollingType, float offsetY = 0);
    /// Distance of the pivot from the top of the entry.
    static float GetVerticalOffsetByPivot(const Widget& target, Pivot pivot);
    float ContentHeight() const { return _scroll->Content()->Height(); }
    float ViewHeight() const;
    void SetVerticalNormalizedPosition(float value) { _scroll->SetNormalizedPosition(value); }

    FIELDS_OF(Component, _scroll)

protected:
    void OnCreated() override;

private:
    Ref<ScrollView> _scroll;
};

/// Scrolls a horizontal list smoothly.
class ScrollSystemOld : public Component {
public:
    /// `percent` is 0 to 1 along the list.
    void ScrollTo(float percent);
    float WidthVizualized() const { return scrollRect->Get<Widget>()->Width(); }
    float WidthMax() const { return scrollRect->Content()->Width(); }
    float WidthDelta() const { return WidthMax() - WidthVizualized(); }
    FIELDS_OF(Component, scrollRect, step)

protected:
    Ref<ScrollView> scrollRect;

private:
    Routine Glide(float target);
    float step = 0.03f; // fraction of the list scrolled per frame
    RoutineHandle _gliding;
};
