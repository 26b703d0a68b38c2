#pragma once

#include "engine/core/enums.h"
#include "engine/core/math.h"

#include <string>
#include <string_view>
#include <vector>

union SDL_Event;

ENUM(TouchPhase, Began, Moved, Stationary, Ended, Canceled)

/// A finger on the screen, or the mouse while its button is down. Positions are in pixels from the lower left corner.
struct Touch {
    int finger = 0; ///< the mouse is 0
    TouchPhase phase = TouchPhase::Began;
    Vec2 position;
    Vec2 delta; ///< since the last frame
};

/// Fingers and keys, as they are in this frame. Keys are identified by position and named as on an English keyboard: "A", "Space",
/// "Escape", "Left"; the mouse's other buttons are called "Mouse Right" and "Mouse Wheel". Even the shortest tap begins and ends in
/// different frames.
namespace Input {
/// Passes in a window event. It takes effect in the next frame.
void Feed(const SDL_Event& event);

bool KeyDown(std::string_view key); ///< went down in this frame
bool KeyHeld(std::string_view key);
bool KeyUp(std::string_view key); ///< went up in this frame
const std::vector<Touch>& Touches();
/// Position of the mouse, whether a button is down or not.
Vec2 Pointer();
bool HasMouse(); ///< false until a mouse has moved
/// True when the last input was a touch, not the mouse or a key.
bool HasFingers();
/// The label of a key on the user's keyboard.
std::string Label(std::string_view key);
float Wheel(); ///< notches in this frame, positive when scrolling up
/// Text typed in this frame. A backspace character deletes the one before it.
const std::string& Typed();

/// Switches text input on or off. While it is off, input methods for Chinese or Japanese don't intercept the driving keys.
void SetTyping(bool typing);
/// Without multi-touch, only one finger is reported at a time.
void SetMultiTouch(bool multi);

// Simulated input, for tests and scripts. Has the same effect as real input.
void PressKey(std::string_view key);
void ReleaseKey(std::string_view key);
constexpr int FirstFinger = 1000; ///< ids of real and simulated fingers start here; smaller ids stand for the mouse
void TouchDown(Vec2 position, int finger = 0);
void TouchMove(Vec2 position, int finger = 0);
void TouchUp(int finger = 0);
void Type(std::string_view text);
/// Forgets everything; for tests.
void Reset();
}
