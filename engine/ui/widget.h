#pragma once

#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"

class Painter;

// Screens refer to these; whoever writes to one includes its header.
class Bar;
class Box;
class Image;
class Teeth;
class Text;

ENUM(Anchor, TL, TC, TR, L, C, R, BL, BC, BR, Fill, FillTop, FillMiddle, FillBottom, FillLeft, FillRight)

/// A turn, a scale and a shift of flat places.
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    Affine operator*(const Affine& o) const {
        const Vec2 shift = *this * Vec2{o.x, o.y};
        return {a * o.a + c * o.b, b * o.a + d * o.b, a * o.c + c * o.d, b * o.c + d * o.d, shift.x, shift.y};
    }
    Affine Inverse() const;
};

/// A rectangle on a canvas. It hangs on a corner, an edge or the middle of the one around it, `offset` units inwards, or fills
/// it with `offset` as margin. Position, rotation and scale of its transform come on top, about the middle: animators use
/// them. What an object is without a widget lies like its parent.
class Widget : public Component, public IAnimatable {
public:
    Anchor anchor = Anchor::C;
    Vec2 offset;
    Vec2 size = {100, 100};
    Vec2 minSize;      ///< groups and fitting don't make it smaller
    float stretch = 0; ///< its share of the room that a row or column has left; it also gives way first
    float grows = 1;   ///< so many times as large it may be shown in an upright window, where all else is small, as far as it finds room
    float opacity = 1;
    bool isTouchable = false;   ///< takes the pointer from what lies below; buttons and the like do so in any case
    bool isInteractable = true; ///< whether it and what lies on it answer a touch
    int lift = 0;               ///< raises this branch above all of a lower order, on other canvases too

    /// As laid out last, in units of the canvas: x to the right, y up.
    float Width() const { return _width; }
    float Height() const { return _height; }
    const Affine& Place() const { return _place; }
    Vec2 Center() const { return _place * Vec2{_width / 2, _height / 2}; }
    /// Whether it takes a finger there. `slack` makes it so much wider and higher.
    virtual bool Contains(Vec2 point, Vec2 slack = {}) const;
    /// Hangs it on the middle of the one around it, so that its own middle lies at a point of the canvas.
    void MoveTo(Vec2 point);
    /// Whether it answers a touch, with all above it.
    bool Answers() const;
    /// How opaque it is with all above it.
    float ShownOpacity() const { return _shownOpacity; }

    /// The size it would like; groups and fitting ask. `width` is what is there, or 0.
    Vec2 PreferredSize(float width) const;

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, anchor, offset, size, minSize, stretch, grows, opacity, isTouchable, isInteractable, lift)

protected:
    friend class Canvas;
    friend class Group;
    /// Draws itself in its own space, 0,0 to width,height.
    virtual void Paint(Painter&) const {}
    virtual Vec2 Measure(float width) const;
    /// Colour of texts and icons on it that have none of their own; null: that of what it lies on.
    virtual const Color* Ink() const { return nullptr; }
    /// How far down what lies on it has gone with it.
    virtual float Sunk() const { return 0; }

    /// Of what lies around it, for texts and icons.
    const Color& InkAround() const { return _ink; }

private:
    struct Wish {
        Vec2 size;
        float width = -1;
        uint32_t pass = 0;
    };
    static inline uint32_t _pass = 0; // of the layout; 0 outside of it

    float _width = 0, _height = 0;
    Vec2 _given = {-1, -1}; // by the group around it
    Affine _place;
    float _shownOpacity = 1;
    Color _ink = Color::Hex(0xFFF0D2);
    mutable Wish _wish;
};

/// Arranges the widgets below its object, in their order; inactive ones take no room. It writes their anchor and offset, which
/// stay as they are while the group is switched off. `fits` makes its own size follow.
class Group : public Component {
public:
    float gap = 16;
    Vec2 margin;
    bool fitsWidth = false, fitsHeight = false;

    /// Places the children within so much room and returns the room they take.
    virtual Vec2 Arrange(float width, float height, bool place) const = 0;

    FIELDS_OF(Component, gap, margin, fitsWidth, fitsHeight)

protected:
    /// What the children would like, all together.
    struct Wishes {
        float along = 0, across = 0, stretch = 0;
        int count = 0;
    };
    Wishes Ask(float Vec2::*along, float Vec2::*across, float width) const;
    /// `x` from the left, `y` from the top.
    static void Put(Widget& child, float x, float y, Vec2 size);
};

/// Side by side. `align` places them when there is room left: -1 left, 0 middle, 1 right; 2 stretches them.
class Row : public Group {
public:
    int align = -1;
    Vec2 Arrange(float width, float height, bool place) const override;
    FIELDS_OF(Group, align)
};

/// One below the other, from the top. `align` as for a row, across.
class Column : public Group {
public:
    int align = 2;
    Vec2 Arrange(float width, float height, bool place) const override;
    FIELDS_OF(Group, align)
};

/// In lines of equal cells, from the top left.
class Grid : public Group {
public:
    Vec2 cell = {176, 176};
    int columns = 0; ///< 0: as many as fit
    Vec2 Arrange(float width, float height, bool place) const override;
    FIELDS_OF(Group, cell, columns)
};
