#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"

/// A scrollable area. Its first active child is the content and moves; the others stay where they are.
class ScrollView : public PointerTarget {
public:
    Event<> onBeginDrag;
    bool isHorizontal = false;

    /// How far the content can be scrolled, in units.
    float Range() const;
    /// Units scrolled from the top or left. `SetOffset` accepts positions beyond the ends; the list then glides back.
    float Offset() const { return _offset; }
    void SetOffset(float offset);
    /// Vertical lists: 1 at the top, 0 at the bottom. Horizontal lists: 0 at the left, 1 at the right.
    float NormalizedPosition() const;
    void SetNormalizedPosition(float position);
    Widget* Content() const;
    /// True while the list is still moving so fast after a swipe that a touch only stops it and presses nothing in it.
    bool IsFlying() const;
    /// Scrolls until the whole widget is visible, with `margin` units around it.
    void Show(const Widget& widget, float margin = 0);

    void OnPointerDown(Vec2 point) override;
    void OnPointerDrag(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;
    /// False if there is nothing to scroll.
    bool WantsDrag(Vec2 direction) const override;

    FIELDS_OF(PointerTarget, isHorizontal)

protected:
    void OnDisabled() override;
    void OnFrame() override;

private:
    friend class Canvas;
    float _covered = 0; // width that the screen's notch covers, in units
    float _offset = 0, _speed = 0, _last = 0;
    bool _isDragged = false;
};

/// Shows and changes the position of a list, 0 to 1. The length of its child "Handle" shows how much of the list is visible.
class ScrollBar : public PointerTarget {
public:
    float Value() const;
    void SetValue(float value);

    void OnPointerDown(Vec2 point) override { OnPointerDrag(point); }
    void OnPointerDrag(Vec2 point) override;
    bool WantsDrag(Vec2) const override { return true; }

    FIELDS_OF(PointerTarget, _view)

protected:
    void OnFrame() override;

private:
    Ref<ScrollView> _view;
};
