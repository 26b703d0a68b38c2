#pragma once

#include "engine/core/math.h"

#include <optional>
#include <string_view>

class Painter;
class SceneObject;

/// Implemented by scene objects that can be tapped, so that arrow keys can reach them.
class IFocusPlace {
public:
    virtual ~IFocusPlace() = default;
    /// Returns the square to highlight, in pixels from the lower left corner of the screen; empty while a tap on its center does nothing.
    virtual std::optional<Rect> FocusPlace() const = 0;
};

/// A highlight that the arrow keys move through menus. Return presses the highlighted object. The highlight disappears when the mouse
/// moves or something else is touched, and it never shows while arrow keys steer the car.
namespace Focus {
/// Handles the arrow keys, before buttons react to any key.
void Update();
/// The highlighted object, or null.
SceneObject* Get();
/// Removes the highlight, so that Return presses the main button again.
void Clear();
/// Taps the highlighted object. Not used for buttons: Return presses those directly and can hold them down. If the object is in the
/// scene, the highlight then disappears.
void Tap();
/// True for keys that the highlight uses while it is visible, even if buttons use them, too.
bool Takes(std::string_view key);
void Paint(Painter& painter);
}
