#include "engine/input/input.h"

#include "engine/render/renderer.h"
#include "engine/scene/frame.h"

#include <SDL.h>

#include <algorithm>
#include <string>

namespace Input {
namespace {
struct Finger {
    int id;
    Vec2 position, last;
    bool down = true, isNew = true, lifted = false;
};

struct Key {
    std::string name;
    bool held = false, down = false, up = false;
    int presses = 0, releases = 0; // until the next frame
};

struct State {
    std::vector<Finger> fingers;
    std::vector<Touch> touches;
    std::vector<Key> keys;
    Vec2 pointer;
    float wheel = 0, nextWheel = 0;
    std::string typed, nextTyped;
    bool multi = true;
};

State& Get() {
    static State& state = [&]() -> State& {
        Frame::On(Frame::Stage::Input, [] {
            State& all = Get();
            all.touches.clear();
            for (Finger& finger : all.fingers) {
                Touch touch{finger.id, TouchPhase::Stationary, finger.position, finger.position - finger.last};
                if (finger.isNew) touch.phase = TouchPhase::Began;
                else if (finger.lifted) touch.phase = TouchPhase::Ended;
                else if (touch.delta != Vec2{}) touch.phase = TouchPhase::Moved;
                if (finger.isNew) touch.delta = {};
                all.touches.push_back(touch);
                // Down and up between two frames still are two events.
                finger.down = !(finger.lifted && !finger.isNew);
                finger.isNew = false;
                finger.last = finger.position;
            }
            std::erase_if(all.fingers, [](const Finger& finger) { return !finger.down; });
            for (Key& key : all.keys) {
                key.down = key.presses > 0;
                key.up = !key.down && key.releases > 0;
                if (key.down) key.held = true;
                else if (key.up) key.held = false;
                if (key.down) key.presses = 0;
                else if (key.up) key.releases = 0;
            }
            all.wheel = std::exchange(all.nextWheel, 0.0f);
            all.typed = std::exchange(all.nextTyped, {});
        });
        return *new State();
    }();
    return state;
}

Key& KeyOf(std::string_view name) {
    for (Key& key : Get().keys)
        if (key.name == name) return key;
    Get().keys.push_back({std::string(name)});
    return Get().keys.back();
}

const Key* Find(std::string_view name) {
    for (const Key& key : Get().keys)
        if (key.name == name) return &key;
    return nullptr;
}

Vec2 FromWindow(float x, float y) { return {x, float(Renderer::Height()) - y}; }

/// With a modifier key the mouse is three fingers side by side.
constexpr float Beside = 120;
}

void Feed(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
        if (!event.key.repeat) PressKey(SDL_GetKeyName(event.key.keysym.sym));
        if (event.key.keysym.sym == SDLK_BACKSPACE) Get().nextTyped += '\b';
        break;
    case SDL_KEYUP: ReleaseKey(SDL_GetKeyName(event.key.keysym.sym)); break;
    case SDL_TEXTINPUT: Type(event.text.text); break;
    case SDL_MOUSEWHEEL: Get().nextWheel += event.wheel.preciseY; break;
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button != SDL_BUTTON_LEFT) break;
        TouchDown(FromWindow(float(event.button.x), float(event.button.y)));
        if (SDL_GetModState() & KMOD_ALT)
            for (const int finger : {1, 2}) TouchDown(Get().pointer + Vec2{finger == 1 ? -Beside : Beside, 0}, finger);
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            for (const int finger : {0, 1, 2}) TouchUp(finger);
        break;
    case SDL_MOUSEMOTION: {
        Get().pointer = FromWindow(float(event.motion.x), float(event.motion.y));
        TouchMove(Get().pointer);
        for (const int finger : {1, 2}) TouchMove(Get().pointer + Vec2{finger == 1 ? -Beside : Beside, 0}, finger);
        break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION: {
        const Vec2 place{event.tfinger.x * float(Renderer::Width()), (1 - event.tfinger.y) * float(Renderer::Height())};
        const int finger = int(event.tfinger.fingerId % 1000) + 10;
        if (event.type == SDL_FINGERDOWN) TouchDown(place, finger);
        else TouchMove(place, finger);
        break;
    }
    case SDL_FINGERUP: TouchUp(int(event.tfinger.fingerId % 1000) + 10); break;
    default: break;
    }
}

bool KeyDown(std::string_view key) { return Find(key) && Find(key)->down; }
bool KeyHeld(std::string_view key) { return Find(key) && Find(key)->held; }
bool KeyUp(std::string_view key) { return Find(key) && Find(key)->up; }
const std::vector<Touch>& Touches() { return Get().touches; }
Vec2 Pointer() { return Get().pointer; }
float Wheel() { return Get().wheel; }
const std::string& Typed() { return Get().typed; }
void SetMultiTouch(bool multi) { Get().multi = multi; }

void PressKey(std::string_view key) { ++KeyOf(key).presses; }
void ReleaseKey(std::string_view key) { ++KeyOf(key).releases; }

void TouchDown(Vec2 position, int finger) {
    State& state = Get();
    state.pointer = position;
    if (!state.multi && !state.fingers.empty()) return;
    if (std::ranges::any_of(state.fingers, [&](const Finger& each) { return each.id == finger && !each.lifted; })) return;
    state.fingers.push_back({finger, position, position});
}

void TouchMove(Vec2 position, int finger) {
    for (Finger& each : Get().fingers)
        if (each.id == finger && !each.lifted) each.position = position;
}

void TouchUp(int finger) {
    for (Finger& each : Get().fingers)
        if (each.id == finger) each.lifted = true;
}

void Type(std::string_view text) { Get().nextTyped += text; }

void Reset() {
    State& state = Get();
    state.fingers.clear();
    state.touches.clear();
    state.keys.clear();
    state.wheel = state.nextWheel = 0;
    state.typed.clear();
    state.nextTyped.clear();
    state.multi = true;
}
}
