#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/widget.h"

class Painter;

/// The root of a user interface. Its widgets are on the objects below it. It is 1080 units high, or 1920 units wide if the window is
/// narrower than 16:9. A canvas below another canvas isn't a root: it only gives the widgets below it a drawing order of their own.
class Canvas : public Component, public IRunsInRealTime {
public:
    int order = 0; ///< canvases with a higher order are drawn later and touched first

    float Width() const { return _width; }
    float Height() const { return _height; }

    /// Pixels per canvas unit, the same for all canvases.
    static float Scale();
    /// Sets how many pixels a notch covers at the left and right. Widgets at a side of the screen keep clear of it, and so do
    /// stretched ones with a margin. Centered widgets and those that fill the whole width stay where they are.
    static void SetNotch(float left, float right);
    static Vec2 FromPixels(Vec2 pixels) { return pixels / Scale(); }
    /// Returns the topmost widget of all canvases that takes a touch at this point; null if the touch goes to the scene.
    static Widget* WidgetAt(Vec2 point);
    static bool IsOverCanvas(Vec2 pixels) { return WidgetAt(FromPixels(pixels)) != nullptr; }
    /// Updates the layout immediately, for code that can't wait for the end of the frame.
    static void LayoutNow();
    /// Prepares everything in the current layout for drawing, without any OpenGL calls.
    static const Painter& Paint();

    FIELDS_OF(Component, order)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct LayoutContext;
    static void LayOut(Transform& parent, const LayoutContext& outer);
    static void LayoutWidget(Widget& widget, const struct CanvasRoles& roles, const LayoutContext& outer, LayoutContext& inner);

    float _width = 1920, _height = 1080;
};
