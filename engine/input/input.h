#pragma once

#include "engine/core/enums.h"
#include "engine/core/math.h"

#include <string>
#include <string_view>
#include <vector>

union SDL_Event;

ENUM(TouchPhase, Began, Moved, Stationary, Ended, Canceled)

/// A finger on the screen, or the mouse while its button is down. Places are pixels from the lower left corner.
struct Touch {
    int finger = 0; ///< the mouse is 0
    TouchPhase phase = TouchPhase::Began;
    Vec2 position;
    Vec2 delta; ///< since the last frame
};

/// Fingers and keys, as they are in this frame. Keys go by their place, with the names of an English keyboard: "A", "Space",
/// "Escape", "Left"; the mouse's further buttons are called "Mouse Right" and "Mouse Wheel". However short a tap was, its beginning
/// and its end come in frames of their own.
namespace Input {
/// What the window says. Counts from the next frame on.
void Feed(const SDL_Event& event);

bool KeyDown(std::string_view key); ///< went down in this frame
bool KeyHeld(std::string_view key);
bool KeyUp(std::string_view key); ///< went up in this frame
const std::vector<Touch>& Touches();
/// Where the mouse is, button or not.
Vec2 Pointer();
bool HasMouse(); ///< false until one has moved
/// Whether fingers on the screen were used last, neither the mouse nor a key.
bool HasFingers();
/// What is printed on a key of the user's keyboard.
std::string Label(std::string_view key);
float Wheel(); ///< notches in this frame, upwards positive
/// Text typed in this frame; a backspace takes back the letter before it.
const std::string& Typed();

/// Whether somebody types. While nobody does, what helps to write Chinese or Japanese keeps off the keys that drive.
void SetTyping(bool typing);
/// With one finger at a time, others are ignored.
void SetMultiTouch(bool multi);

// What a test or a script does counts like the real thing.
void PressKey(std::string_view key);
void ReleaseKey(std::string_view key);
constexpr int FirstFinger = 1000; ///< smaller ones are the mouse
void TouchDown(Vec2 position, int finger = 0);
void TouchMove(Vec2 position, int finger = 0);
void TouchUp(int finger = 0);
void Type(std::string_view text);
/// Forgets everything; for tests.
void Reset();
}
