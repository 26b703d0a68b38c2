#pragma once

#include "engine/ui/widget.h"

#include <string_view>
#include <vector>

class Button;

/// Receives touches on its object's widget and on child widgets. All targets of an object are notified. Every OnPointerDown is
/// followed by an OnPointerUp, or by an OnPointerCancel if something else takes over the drag. Points are in canvas units.
class PointerTarget : public Component {
public:
    virtual void OnPointerDown(Vec2) {}
    virtual void OnPointerDrag(Vec2) {}
    /// `inside`: the finger was released over the same object, which makes a click.
    virtual void OnPointerUp(Vec2, bool inside) { (void)inside; }
    virtual void OnPointerCancel(Vec2 point) { OnPointerUp(point, false); }
    /// Called when a finger that went down elsewhere is released here.
    virtual void OnPointerDrop(Vec2) {}
    /// Returns true if this target handles drags in this direction; otherwise a list around it can take them. A target that handles
    /// drags gets only one finger at a time.
    virtual bool WantsDrag(Vec2) const { return false; }
    /// Returns true if this target can be pressed by a finger or key that is already down, such as a finger that slides onto it.
    virtual bool TakesHeld() const { return false; }

    FIELDS_OF(Component)
};

/// Lets a component receive touches on its object's colliders, except where a widget covers them.
class IScenePointer {
public:
    virtual ~IScenePointer() = default;
    virtual void OnScenePointerDown(Vec3 point) = 0;
    virtual void OnScenePointerUp(bool inside) = 0;
};

/// Sends touches and keys to the objects that they hit, at the start of every frame.
namespace Pointers {
void Update();
/// Ignores the player's presses for some time, but not `Press` and `Tap`. Call when a window has closed by itself, so that a press that
/// was meant for it doesn't hit what was behind it.
void IgnoreFor(float seconds);
/// Code that handles touches or keys by itself should ignore new ones while this is true.
bool IsIgnoring();
/// True if the finger is down and its touch started outside all widgets, or on a window that was closing and is gone by now.
bool BeganInScene(int finger);
/// True if the mouse or a finger that is down is over the widget, with nothing in between.
bool IsOver(const Widget& widget);

/// Taps the object called `name`, as a player would: presses it in the next frame and releases it in the one after. Returns false if
/// that is impossible because the object is hidden, covered, disabled or missing.
bool Press(std::string_view name);
bool Press(SceneObject& object);
/// Taps a point, in canvas units.
void Tap(Vec2 point);
/// True if the object is active and all widgets around it are interactable.
bool CanInteract(const SceneObject& object);
/// Returns the object's widget if a tap on its center would press the object; otherwise null.
const Widget* Reachable(const SceneObject& object);
/// Returns the button that the Return key presses: of all main buttons that can be reached, one whose style `isFirst`, or else the one
/// nearest to the lower right corner, where screens have their "continue" button.
Button* MainButton();
/// True if a button has handled the release of this key in this frame. Other code should then ignore the key.
bool HasTaken(std::string_view key);
/// Returns all objects that `Press` could press right now.
std::vector<SceneObject*> Pressable();
}
