#pragma once

#include "engine/ui/widget.h"

#include <string_view>
#include <vector>

class Button;

/// Gets fingers that go down on its object's widget or on one below it; all of an object get them. Whoever got the down always
/// gets an end: an up, or a cancel when a list was dragged instead. Places are those of the canvas.
class PointerTarget : public Component {
public:
    virtual void OnPointerDown(Vec2) {}
    virtual void OnPointerDrag(Vec2) {}
    /// `inside`: it was let go over the same widget, which makes a click.
    virtual void OnPointerUp(Vec2, bool inside) { (void)inside; }
    virtual void OnPointerCancel(Vec2 point) { OnPointerUp(point, false); }
    /// A finger that went down elsewhere was let go here.
    virtual void OnPointerDrop(Vec2) {}
    /// Whether it wants to follow a finger that moves like this from where it went down, rather than a list around it. What
    /// follows fingers at all follows one at a time; the others aren't told.
    virtual bool WantsDrag(Vec2) const { return false; }
    /// Whether it needs no press of its own: fingers that slide onto it press it, and whatever was down before it could be pressed.
    virtual bool TakesHeld() const { return false; }

    FIELDS_OF(Component)
};

/// For objects of the scene: told when a finger goes down on one of their colliders and nothing on the canvas lies above.
class IScenePointer {
public:
    virtual ~IScenePointer() = default;
    virtual void OnScenePointerDown(Vec3 point) = 0;
    virtual void OnScenePointerUp(bool inside) = 0;
};

/// Leads fingers and keys to what they touch, at the beginning of every frame.
namespace Pointers {
void Update();
/// True when a finger that is down now began outside every widget.
bool BeganInScene(int finger);
/// Whether the mouse, or a finger that is down, is over the widget and nothing lies above it.
bool IsOver(const Widget& widget);

/// A tap on the object of that name, as a player would make it: the press comes with the next frame, its end with the one
/// after. False when nobody could press it now: it is hidden, covered, switched off or not there.
bool Press(std::string_view name);
bool Press(SceneObject& object);
/// The same wherever it is: units of the canvas.
void Tap(Vec2 point);
/// Whether it is there and its window open: nothing around it keeps it from answering.
bool Answers(const SceneObject& object);
/// Where a finger would press the object: its widget, if the middle of that is free.
const Widget* Reachable(const SceneObject& object);
/// What the return key presses: of the main buttons that a finger could press, the one nearest to the lower right corner, where
/// the way forward is.
Button* MainButton();
/// A button answered the key that goes up in this frame, so it's nobody else's.
bool HasTaken(std::string_view key);
/// All that `Press` would press now.
std::vector<SceneObject*> Pressable();
}
