#pragma once

#include "engine/ui/widget.h"

#include <cstdint>

class Button;
class Canvas;
class Mask;
class OpacityGroup;
class PointerTarget;
class ScrollView;

/// What the components of one object are to a canvas, found in one walk over them. Layout asks every object in every frame, so
/// this knows classes by their type and doesn't try them one by one.
struct Parts {
    explicit Parts(const SceneObject& object);

    Widget* widget = nullptr;
    Group* group = nullptr;
    const OpacityGroup* opacity = nullptr;
    const Mask* mask = nullptr;
    ScrollView* scroll = nullptr;
    const Button* button = nullptr;
    const Canvas* canvas = nullptr;
    bool takesPointer = false;
};

/// The widgets of the active children, in their order.
template<class Visit> void ForEachWidget(const SceneObject& parent, Visit&& visit) {
    Transform& family = parent.GetTransform();
    for (int i = 0; i < family.ChildCount(); ++i) {
        SceneObject& child = family.Child(i).Object();
        if (!child.ActiveSelf()) continue;
        if (Widget* widget = Parts(child).widget) visit(*widget);
    }
}
