#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/widget.h"

/// The root of a screen: 1080 units high, or 1920 wide on a picture narrower than 16:9. Widgets lie on objects below it.
class Canvas : public Component, public IRunsInRealTime {
public:
    int order = 0; ///< higher ones are drawn later and touched first

    float Width() const { return _width; }
    float Height() const { return _height; }

    /// Pixels a unit, the same for all.
    static float Scale();
    static Vec2 FromPixels(Vec2 pixels) { return pixels / Scale(); }
    /// The topmost widget that takes the pointer there, over all canvases; null where the scene is touched.
    static Widget* WidgetAt(Vec2 point);
    static bool IsOverCanvas(Vec2 pixels) { return WidgetAt(FromPixels(pixels)) != nullptr; }
    /// Lays everything out at once, when a script can't wait for the end of the frame.
    static void LayoutNow();

    FIELDS_OF(Component, order)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static void LayoutAll();
    static void PaintAll();
    static void LayoutBelow(Transform& parent, const Affine& place, float width, float height, float opacity);
    static void LayoutWidget(Widget& widget, const Affine& parent, float x, float y, float width, float height, float opacity);
    static void PaintBelow(Transform& parent, class Painter& painter);

    float _width = 1920, _height = 1080;
};
