#pragma once

#include "engine/ui/widget.h"

/// Gets fingers that go down on its object's widget or on one below it. Whoever got the down always gets an end: an up, or a
/// cancel when a list was dragged instead.
class PointerTarget : public Component {
public:
    virtual void OnPointerDown(Vec2) {}
    virtual void OnPointerDrag(Vec2) {}
    /// `inside`: it was let go over the same widget, which makes a click.
    virtual void OnPointerUp(Vec2, bool inside) { (void)inside; }
    virtual void OnPointerCancel(Vec2 point) { OnPointerUp(point, false); }
    /// Whether it would take over a finger that moves like this from where it went down.
    virtual bool WantsDrag(Vec2) const { return false; }

    FIELDS_OF(Component)
};

/// For objects of the scene: told when a finger goes down on one of their colliders and nothing on the canvas lies above.
class IScenePointer {
public:
    virtual ~IScenePointer() = default;
    virtual void OnScenePointerDown(Vec3 point) = 0;
    virtual void OnScenePointerUp(bool inside) = 0;
};

/// Leads fingers and keys to what they touch. Part of every frame.
namespace Pointers {
void Update();
/// True when a finger that is down now began outside every widget.
bool BeganInScene(int finger);
}
