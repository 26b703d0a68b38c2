#pragma once

#include "engine/core/math.h"

#include <optional>
#include <string_view>

class Painter;
class SceneObject;

/// For objects of the scene that can be tapped, as those of a canvas can.
class IFocusPlace {
public:
    virtual ~IFocusPlace() = default;
    /// Pixels from the lower left corner of the picture; none while a tap does nothing.
    virtual std::optional<Vec2> FocusPlace() const = 0;
};

/// A ring that the arrow keys lead through menus. The return key presses what it surrounds. It goes when the mouse moves, or a
/// finger touches something else, and never shows while arrow keys steer.
namespace Focus {
/// Follows the keys, before any button hears of them.
void Update();
/// What the ring surrounds; null when there is none.
SceneObject* Get();
/// Presses it, where it has no button that could be held down. In the scene, what that brings is what matters next, and it goes.
void Tap();
/// Whether the key is its own while it shows, whatever buttons name it.
bool Takes(std::string_view key);
void Paint(Painter& painter);
}
