#include "engine/input/input.h"

#include "engine/render/renderer.h"
#include "engine/scene/frame.h"

#include <SDL.h>

#include <algorithm>
#include <string>
#include <utility>

namespace Input {
namespace {
struct Finger {
    int id;
    Vec2 reported;        ///< position in the last frame
    Vec2 start, position; ///< where the finger went down, and where it is now
    bool isNew = true, isLifted = false, isCanceled = false, isGone = false;
};

struct Key {
    std::string name;
    bool held = false, down = false, up = false; // what the game sees in this frame
    bool wanted = false;                         // state according to the latest window event
    int changes = 0;                             // changes of `wanted` that the game hasn't seen yet
};

struct State {
    std::vector<Finger> fingers;
    std::vector<Touch> touches;
    std::vector<Key> keys;
    Vec2 pointer;
    float wheel = 0, nextWheel = 0;
    std::string typed, nextTyped;
    bool multi = true, hasMouse = false, hasFingers = false;
};

State& Get();

/// Reports one phase per frame for each finger: down, moved, up. A second tap waits until the first has ended, since that may change
/// what the second one hits. Without multi-touch, this also applies to taps of different fingers.
void TellFingers(State& state) {
    state.touches.clear();
    for (Finger& finger : state.fingers) {
        if (finger.isNew && !state.multi && !state.touches.empty()) continue;
        if (std::ranges::any_of(state.touches, [&](const Touch& touch) { return touch.finger == finger.id; })) continue;
        Touch touch{finger.id, TouchPhase::Stationary, finger.position, {}};
        if (std::exchange(finger.isNew, false)) {
            touch.phase = TouchPhase::Began;
            touch.position = finger.start;
        } else if (finger.position != finger.reported) {
            touch.phase = TouchPhase::Moved;
            const int frames = Frame::UntilDrawn(); // these share the movement, or the finger would jump and then seem to rest
            if (frames > 1) touch.position = finger.reported + (finger.position - finger.reported) / float(frames);
            touch.delta = touch.position - finger.reported;
        } else if (finger.isLifted) {
            touch.phase = finger.isCanceled ? TouchPhase::Canceled : TouchPhase::Ended;
            finger.isGone = true;
        }
        finger.reported = touch.position;
        state.touches.push_back(touch);
    }
    std::erase_if(state.fingers, [](const Finger& finger) { return finger.isGone; });
}

void TellKeys(State& state) {
    for (Key& key : state.keys) {
        key.down = key.up = false;
        if (key.changes == 0) continue;
        key.held = !key.held;
        (key.held ? key.down : key.up) = true;
        if (key.down) state.hasFingers = false;
        if (--key.changes > 2) key.changes -= 2; // a bouncing key: skips one press and release, to catch up
    }
}

State& Get() {
    static State& state = []() -> State& {
        Frame::AddCallback(Frame::Stage::Input, [] {
            State& all = Get();
            TellFingers(all);
            TellKeys(all);
            for (const Touch& touch : all.touches)
                if (touch.phase == TouchPhase::Began) all.hasFingers = touch.finger >= FirstFinger;
            all.wheel = std::exchange(all.nextWheel, 0.0f);
            std::swap(all.typed, all.nextTyped);
            all.nextTyped.clear();
        });
        return *new State();
    }();
    return state;
}

const Key* Find(std::string_view name) {
    const auto& keys = Get().keys;
    const auto found = std::ranges::find(keys, name, &Key::name);
    return found == keys.end() ? nullptr : &*found;
}

void SetKey(std::string_view name, bool held) {
    auto& keys = Get().keys;
    auto key = std::ranges::find(keys, name, &Key::name);
    if (key == keys.end()) key = keys.insert(key, Key{std::string(name)});
    if (std::exchange(key->wanted, held) != held) ++key->changes;
}

/// Converts window coordinates, which start at the upper left corner, to pixels from the lower left corner. On some displays, one
/// window unit is several pixels.
Vec2 FromWindow(uint32_t id, int x, int y) {
    int width = 0, height = 0;
    if (SDL_Window* window = SDL_GetWindowFromID(id)) SDL_GetWindowSize(window, &width, &height);
    const float across = width > 0 ? float(Renderer::Width()) / float(width) : 1, down = height > 0 ? float(Renderer::Height()) / float(height) : 1;
    return {float(x) * across, float(Renderer::Height()) - float(y) * down};
}

/// Names a key by its position: by character, A and D would be far apart on a French keyboard and missing on a Russian one.
const char* NameOf(const SDL_KeyboardEvent& key) { return SDL_GetScancodeName(key.keysym.scancode); }

/// Returns the name of a mouse button that is treated as a key. Empty for the left button, which is treated as a finger, and for
/// unused buttons.
std::string_view NameOf(const SDL_MouseButtonEvent& button) {
    return button.button == SDL_BUTTON_RIGHT ? "Mouse Right" : button.button == SDL_BUTTON_MIDDLE ? "Mouse Wheel" : "";
}

/// Releases all fingers and keys, since a window without focus doesn't get their release events.
void LetGo() {
    for (Finger& finger : Get().fingers) finger.isLifted = finger.isCanceled = true;
    for (const Key& key : Get().keys)
        if (key.wanted) SetKey(key.name, false);
}

void MoveMouse(Vec2 position) {
    Get().pointer = position;
    Get().hasMouse = true;
    TouchMove(position);
}
}

void Feed(const SDL_Event& event) {
    switch (event.type) {
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) LetGo();
        if (event.window.event == SDL_WINDOWEVENT_LEAVE) Get().pointer = {-1, -1}; // outside the window
        break;
    case SDL_KEYDOWN:
        if (!event.key.repeat) PressKey(NameOf(event.key));
        if (event.key.keysym.sym == SDLK_BACKSPACE) Get().nextTyped += '\b';
        break;
    case SDL_KEYUP: ReleaseKey(NameOf(event.key)); break;
    case SDL_TEXTINPUT: Type(event.text.text); break;
    case SDL_MOUSEWHEEL: Get().nextWheel += event.wheel.preciseY; break;
    case SDL_MOUSEBUTTONDOWN:
        if (const auto name = NameOf(event.button); !name.empty()) PressKey(name);
        if (event.button.button != SDL_BUTTON_LEFT) break;
        MoveMouse(FromWindow(event.button.windowID, event.button.x, event.button.y));
        TouchDown(Pointer());
        break;
    case SDL_MOUSEBUTTONUP:
        if (const auto name = NameOf(event.button); !name.empty()) ReleaseKey(name);
        if (event.button.button == SDL_BUTTON_LEFT) TouchUp();
        break;
    case SDL_MOUSEMOTION: MoveMouse(FromWindow(event.motion.windowID, event.motion.x, event.motion.y)); break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        const Vec2 position{event.tfinger.x * float(Renderer::Width()), (1 - event.tfinger.y) * float(Renderer::Height())};
        const int finger = int(event.tfinger.fingerId % 1000) + FirstFinger;
        if (event.type == SDL_FINGERDOWN) TouchDown(position, finger);
        else TouchMove(position, finger);
        if (event.type == SDL_FINGERUP) TouchUp(finger);
        break;
    }
    default: break;
    }
}

bool KeyDown(std::string_view key) { return Find(key) && Find(key)->down; }
bool KeyHeld(std::string_view key) { return Find(key) && Find(key)->held; }
bool KeyUp(std::string_view key) { return Find(key) && Find(key)->up; }
const std::vector<Touch>& Touches() { return Get().touches; }
Vec2 Pointer() { return Get().pointer; }
bool HasMouse() { return Get().hasMouse; }
bool HasFingers() { return Get().hasFingers; }
std::string Label(std::string_view key) { return SDL_GetKeyName(SDL_GetKeyFromScancode(SDL_GetScancodeFromName(std::string(key).c_str()))); }
float Wheel() { return Get().wheel; }
const std::string& Typed() { return Get().typed; }
void SetTyping(bool typing) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) typing ? SDL_StartTextInput() : SDL_StopTextInput();
}
void SetMultiTouch(bool multi) { Get().multi = multi; }

void PressKey(std::string_view key) { SetKey(key, true); }
void ReleaseKey(std::string_view key) { SetKey(key, false); }

void TouchDown(Vec2 position, int finger) {
    State& state = Get();
    const auto isDown = [&](const Finger& each) { return !each.isLifted && (each.id == finger || !state.multi); };
    if (std::ranges::none_of(state.fingers, isDown)) state.fingers.push_back({finger, position, position, position});
}

void TouchMove(Vec2 position, int finger) {
    for (Finger& each : Get().fingers)
        if (each.id == finger && !each.isLifted) each.position = position;
}

void TouchUp(int finger) {
    for (Finger& each : Get().fingers)
        if (each.id == finger) each.isLifted = true;
}

void Type(std::string_view text) { Get().nextTyped += text; }

void Reset() { Get() = State(); }
}
