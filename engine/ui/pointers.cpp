#include "engine/ui/pointers.h"

#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"

#include <algorithm>

INTERFACE(IScenePointer)

std::vector<Button*>& KeyButtons();

namespace Pointers {
namespace {
struct Press {
    int finger;
    Vec2 start;
    Ref<Widget> widget;
    Ref<PointerTarget> target;
    Ref<IScenePointer> scene;
    bool inScene = false;
};
std::vector<Press> presses;

struct KeyPress {
    std::string key;
    Ref<Button> button;
};
std::vector<KeyPress> keyPresses;

template<class Call> void Safely(PointerTarget& target, Call&& call) { Guarded(target, std::forward<Call>(call)); }

SceneObject* SceneObjectAt(Vec2 pixels, Vec3& point) {
    const Camera* camera = Camera::Main();
    if (!camera) return nullptr;
    const PictureRay ray = camera->ScreenToRay(pixels);
    RayHit hit;
    if (!Physics::Raycast(ray.from, ray.direction, 500, hit)) return nullptr;
    point = hit.point;
    return &hit.collider->Object();
}

void Begin(const Touch& touch, Vec2 point) {
    Press press{touch.finger, point, {}, {}, {}, false};
    if (Widget* widget = Canvas::WidgetAt(point)) {
        press.widget = widget;
        press.target = widget->GetInParents<PointerTarget>();
    } else {
        press.inScene = true;
        Vec3 place;
        SceneObject* object = SceneObjectAt(touch.position, place);
        press.scene = object ? object->GetInParents<IScenePointer>() : nullptr;
        if (press.scene) press.scene->OnScenePointerDown(place);
    }
    presses.push_back(press);
    if (press.target) Safely(*press.target, [&] { press.target->OnPointerDown(point); });
}

void Drag(Press& press, Vec2 point) {
    if (!press.widget) return;
    const Vec2 way = point - press.start;
    if (way.Length() > 14) { // a list around it may take the finger over
        for (SceneObject* object = &press.widget->Object(); object; object = object->Parent()) {
            auto* target = object->Get<PointerTarget>();
            if (!target || !target->WantsDrag(way)) continue;
            if (press.target == target) break;
            if (press.target) Safely(*press.target, [&] { press.target->OnPointerCancel(point); });
            press.target = target;
            Safely(*target, [&] { target->OnPointerDown(point); });
            break;
        }
    }
    if (press.target) Safely(*press.target, [&] { press.target->OnPointerDrag(point); });
}

void End(const Press& press, const Touch& touch, Vec2 point) {
    if (press.scene) {
        Vec3 place;
        SceneObject* object = SceneObjectAt(touch.position, place);
        press.scene->OnScenePointerUp(!Canvas::WidgetAt(point) && object && press.scene == object->GetInParents<IScenePointer>());
    }
    if (!press.target) return;
    const Widget* over = Canvas::WidgetAt(point);
    const bool inside = over && over->GetInParents<PointerTarget>() == press.target.Get();
    Safely(*press.target, [&] { press.target->OnPointerUp(point, inside); });
}

/// Whether a finger in the middle of the button would press it.
bool IsReachable(const Button& button) {
    const Widget* widget = button.GetInParents<Widget>();
    if (!widget || !button.IsInteractable()) return false;
    const Widget* over = Canvas::WidgetAt(widget->Center());
    return over && over->GetInParents<PointerTarget>() == &button;
}

void UpdateKeys() {
    for (size_t i = 0; i < keyPresses.size();) {
        if (!Input::KeyUp(keyPresses[i].key) && keyPresses[i].button) {
            ++i;
            continue;
        }
        const KeyPress press = keyPresses[i];
        keyPresses.erase(keyPresses.begin() + std::ptrdiff_t(i));
        if (press.button) Safely(*press.button, [&] { press.button->OnPointerUp({}, true); });
    }
    const std::vector<Button*> buttons = KeyButtons(); // a press may switch any of them
    for (Button* each : buttons) {
        const Ref<Button> button = each;
        for (const std::string& key : each->Keys()) {
            if (!Input::KeyDown(key) || !button || !button->IsRunning() || !IsReachable(*button)) continue;
            keyPresses.push_back({key, button});
            Safely(*button, [&] { button->OnPointerDown({}); });
            break;
        }
    }
}
}

void Update() {
    for (const Touch& touch : Input::Touches()) {
        const Vec2 point = Canvas::FromPixels(touch.position);
        if (touch.phase == TouchPhase::Began) {
            Begin(touch, point);
            continue;
        }
        const auto found = std::ranges::find(presses, touch.finger, &Press::finger);
        if (found == presses.end()) continue;
        if (touch.phase == TouchPhase::Moved) Drag(*found, point);
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) {
            const Press press = *found;
            presses.erase(found);
            End(press, touch, point);
        }
    }
    UpdateKeys();
}

bool BeganInScene(int finger) {
    const auto found = std::ranges::find(presses, finger, &Press::finger);
    return found != presses.end() && found->inScene;
}
}
