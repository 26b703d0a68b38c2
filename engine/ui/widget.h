#pragma once

#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"

class Painter;

// Forward declarations for screens that only refer to these widgets. Code that uses one includes its header.
class Bar;
class Box;
class Image;
class Teeth;
class Text;

ENUM(Anchor, TL, TC, TR, L, C, R, BL, BC, BR, Fill, FillTop, FillMiddle, FillBottom, FillLeft, FillRight)

/// A 2D transform: rotation, scale and translation.
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    Affine operator*(const Affine& o) const {
        const Vec2 shift = *this * Vec2{o.x, o.y};
        return {a * o.a + c * o.b, b * o.a + d * o.b, a * o.c + c * o.d, b * o.c + d * o.d, shift.x, shift.y};
    }
    Affine Inverse() const;
};

/// A rectangle on a canvas. It is anchored to a corner, an edge or the center of its parent widget, `offset` units inward, or fills
/// the parent with `offset` as margin. The position, rotation and scale of its Transform are applied on top, about its center;
/// animators use them. An object without a widget passes on its parent's rectangle.
class Widget : public Component, public IAnimatable {
public:
    Anchor anchor = Anchor::C;
    Vec2 offset;
    Vec2 size = {100, 100};
    Vec2 minSize;      ///< minimum size in a group
    float stretch = 0; ///< weight for sharing out the free space of a row or column, and for shrinking if space is short
    float grows = 1;   ///< in portrait windows, where everything is small, the widget is enlarged by up to this factor
    float opacity = 1;
    bool isTouchable = false;   ///< blocks touches to what is below; buttons and other controls always do
    bool isInteractable = true; ///< whether the widget and everything on it react to touches
    int lift = 0;               ///< raises the widget and everything on it in the drawing order, even above other canvases

    /// The widget's size and position after the last layout, in canvas units. The y axis points up.
    float Width() const { return _width; }
    float Height() const { return _height; }
    const Affine& CanvasTransform() const { return _canvasTransform; }
    Vec2 Center() const { return _canvasTransform * Vec2{_width / 2, _height / 2}; }
    /// True if the point is inside. `slack` is added to the width and height.
    virtual bool Contains(Vec2 point, Vec2 slack = {}) const;
    /// Enlarges the widget permanently, about its center. Its text stays sharp, which it doesn't if the Transform is scaled.
    void Enlarge(float factor) { _enlarged = factor; }
    /// Moves the widget's center to this point of the canvas, and its anchor to the center of its parent.
    void MoveTo(Vec2 point);
    /// True if this widget and all its parents are interactable.
    bool IsInteractableInHierarchy() const;
    /// The opacity, multiplied by that of all its parents.
    float ShownOpacity() const { return _shownOpacity; }

    /// Returns the size that the widget asks for in a group. `width` is the available width, or 0 if that isn't known.
    Vec2 PreferredSize(float width) const;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, anchor, offset, size, minSize, stretch, grows, opacity, isTouchable, isInteractable, lift)

protected:
    friend class Canvas;
    friend class Group;
    /// Draws the widget in local space: 0,0 to width,height.
    virtual void Paint(Painter&) const {}
    virtual Vec2 Measure(float width) const;
    /// The color for texts and icons on this widget that have none of their own; null: inherited from its parent.
    virtual const Color* ContentColor() const { return nullptr; }
    /// Units that everything on the widget moves down while it is pressed.
    virtual float PressOffset() const { return 0; }

    /// The color for texts and icons, inherited from the parents.
    const Color& InheritedColor() const { return _inheritedColor; }

private:
    struct CachedSize {
        Vec2 size;
        float width = -1;
        uint32_t pass = 0;
    };
    static inline uint32_t _pass = 0; // number of the current layout; 0 between layouts

    float _width = 0, _height = 0;
    float _enlarged = 1;
    Vec2 _groupSize = {-1, -1}; // size set by the group around it; negative: none
    Affine _canvasTransform;
    float _shownOpacity = 1;
    Color _inheritedColor = Color::Hex(0xFFF0D2);
    mutable CachedSize _preferred;
};

/// Arranges the child widgets of its object in order; inactive ones take no space. While enabled, the group overwrites the children's
/// anchors and offsets. With `fitsWidth` and `fitsHeight`, its own widget gets the size of the content.
class Group : public Component {
public:
    float gap = 16;
    Vec2 margin;
    bool fitsWidth = false, fitsHeight = false;

    /// Returns the space that the children need within this width and height. Moves them only if `place` is true.
    virtual Vec2 Arrange(float width, float height, bool place) const = 0;

    FIELDS_OF(Component, gap, margin, fitsWidth, fitsHeight)

protected:
    /// The sizes that the children ask for, added up.
    struct Totals {
        float along = 0, across = 0, stretch = 0;
        int count = 0;
    };
    Totals AddUp(float Vec2::*along, float Vec2::*across, float width) const;
    /// Places a child, with `x` from the left and `y` from the top.
    static void Put(Widget& child, float x, float y, Vec2 size);
};

/// Arranges widgets side by side. `align` says where they go if there is space left: -1 left, 0 center, 1 right. 2 stretches them to
/// fill the row.
class Row : public Group {
public:
    int align = -1;
    Vec2 Arrange(float width, float height, bool place) const override;
    FIELDS_OF(Group, align)
};

/// Arranges widgets one below the other, from the top. `align` works as in a row, but on their horizontal position.
class Column : public Group {
public:
    int align = 2;
    Vec2 Arrange(float width, float height, bool place) const override;
    FIELDS_OF(Group, align)
};

/// Arranges widgets in rows of equal cells, from the top left.
class Grid : public Group {
public:
    Vec2 cell = {176, 176};
    int columns = 0; ///< 0: as many as fit
    Vec2 Arrange(float width, float height, bool place) const override;
    FIELDS_OF(Group, cell, columns)
};
