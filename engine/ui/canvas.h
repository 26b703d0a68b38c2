#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/widget.h"

class Painter;

/// The root of a screen: 1080 units high, or 1920 wide on a picture narrower than 16:9. Widgets lie on objects below it. Below
/// another canvas it is no root, but raises its branch to an order of its own.
class Canvas : public Component, public IRunsInRealTime {
public:
    int order = 0; ///< higher ones are drawn later and touched first

    float Width() const { return _width; }
    float Height() const { return _height; }

    /// Pixels a unit, the same for all.
    static float Scale();
    /// So many pixels at the left and the right are covered by a notch. What hangs on a side of the screen keeps clear of them,
    /// also what fills it with a margin. The middle stays, and so does what fills the screen from rim to rim.
    static void SetNotch(float left, float right);
    static Vec2 FromPixels(Vec2 pixels) { return pixels / Scale(); }
    /// The topmost widget that takes the pointer there, over all canvases; null where the scene is touched.
    static Widget* WidgetAt(Vec2 point);
    static bool IsOverCanvas(Vec2 pixels) { return WidgetAt(FromPixels(pixels)) != nullptr; }
    /// Lays everything out at once, when a script can't wait for the end of the frame.
    static void LayoutNow();
    /// Everything that was laid out last, ready to be drawn: all work of a picture but the calls of the graphics library.
    static const Painter& Paint();

    FIELDS_OF(Component, order)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Around;
    static void Layout(Transform& parent, const Around& around);
    static void LayoutWidget(Widget& widget, const struct Parts& parts, const Around& around, Around& inside);

    float _width = 1920, _height = 1080;
};
