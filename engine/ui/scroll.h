#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"

/// A window on something larger: its first child is the content and moves. Others stay where they are.
class ScrollView : public PointerTarget {
public:
    Event<> onBeginDrag;
    bool isHorizontal = false;

    /// How much is hidden, units.
    float Range() const;
    /// Units scrolled from the top or the left. Not clamped when written; a player's list then glides back to its end.
    float Offset() const { return _offset; }
    void SetOffset(float offset);
    /// 1 is the top, or 0 the left; 1 and 0 when there is nothing to scroll.
    float NormalizedPosition() const;
    void SetNormalizedPosition(float position);
    Widget* Content() const;
    /// So fast after a push that a finger stops it, and presses nothing of what passes below.
    bool IsFlying() const;
    /// Scrolls so far that all of the widget is seen, and so much around it.
    void Show(const Widget& widget, float margin = 0);

    void OnPointerDown(Vec2 point) override;
    void OnPointerDrag(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;
    /// Not when there is nothing to scroll.
    bool WantsDrag(Vec2 way) const override;

    FIELDS_OF(PointerTarget, isHorizontal)

protected:
    void OnDisabled() override;
    void OnFrame() override;

private:
    friend class Canvas;
    float _covered = 0; // of its width, by a notch
    float _offset = 0, _speed = 0, _last = 0;
    bool _isDragged = false;
};

/// Shows how far a list is scrolled, and scrolls it: 0 to 1 along the list. Its child "Handle" is as long as what is seen.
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
