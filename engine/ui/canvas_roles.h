#pragma once

#include "engine/ui/widget.h"

#include <cstdint>

class Button;
class Canvas;
class Mask;
class OpacityGroup;
class PointerTarget;
class ScrollView;

/// An object's components by their role on a canvas, collected in one pass. Layout needs them for every object in every frame, so this
/// compares types instead of casting to each class.
struct CanvasRoles {
    explicit CanvasRoles(const SceneObject& object);

    Widget* widget = nullptr;
    Group* group = nullptr;
    const OpacityGroup* opacity = nullptr;
    const Mask* mask = nullptr;
    ScrollView* scroll = nullptr;
    const Button* button = nullptr;
    const Canvas* canvas = nullptr;
    bool takesPointer = false;
};

/// Visits the widgets of all active children, in order.
template<class Visit> void ForEachWidget(const SceneObject& parent, Visit&& visit) {
    Transform& family = parent.GetTransform();
    for (int i = 0; i < family.ChildCount(); ++i) {
        SceneObject& child = family.Child(i).Object();
        if (!child.ActiveSelf()) continue;
        if (Widget* widget = CanvasRoles(child).widget) visit(*widget);
    }
}
