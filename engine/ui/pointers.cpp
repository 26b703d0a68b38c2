#include "engine/ui/pointers.h"

#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_roles.h"
#include "engine/ui/controls.h"
#include "engine/ui/focus.h"
#include "engine/ui/key_hint.h"
#include "engine/ui/scroll.h"
#include "engine/ui/visuals.h"

#include <algorithm>
#include <utility>

COMPONENT(PointerTarget)
INTERFACE(IScenePointer)

namespace Pointers {
namespace {
constexpr float DragStart = 14;     // units that a finger may move before a tap becomes a drag
constexpr double DoubleClick = 0.4; // maximum time between the two presses, in real seconds
constexpr int FirstOwnFinger = 100; // ids of simulated taps start here, those of fingers at `Input::FirstFinger`; the mouse is 0

struct Hold {
    int finger;
    Vec2 start;
    Ref<Widget> widget;
    Ref<SceneObject> target; // the object whose components are notified
    Ref<IScenePointer> scene;
    bool inScene = false, isDragged = false;
};
std::vector<Hold> presses;

/// The last click. People double-click out of habit: if the first click put something else under the pointer, the second one is
/// ignored.
struct Click {
    Ref<SceneObject> target, around;
    std::string name;
    Vec2 point;
    double time = -DoubleClick;

    /// True for the clicked object and for siblings of the same name: lists may have rebuilt their rows.
    bool Hit(const SceneObject& object) const { return target == &object || (around && around == object.Parent() && name == object.Name()); }
} lastClick;
bool IsSecondOfTwo(const SceneObject& target, int finger, Vec2 point) {
    return finger < FirstOwnFinger && !lastClick.Hit(target) && std::abs(Time::RealNow() - lastClick.time) < DoubleClick &&
           (point - lastClick.point).Length() < DragStart;
}

struct KeyPress {
    std::string key;
    Ref<Button> button;
};
std::vector<KeyPress> keyPresses;
std::vector<std::string> takenKeys; // keys whose release was handled by a button in this frame

double ignoredUntil = 0; // in real time; see `IgnoreFor`

const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] {
    presses.clear(), keyPresses.clear(), takenKeys.clear(), lastClick = {};
    ignoredUntil = 0;
});

/// Calls all pointer targets of an object. Any of them may destroy the object or change its components.
template<class Call> void Notify(const Ref<SceneObject>& object, Call&& call) {
    for (size_t i = 0; object && i < object->Components().size(); ++i)
        if (auto* target = dynamic_cast<PointerTarget*>(object->Components()[i].get()); target && target->IsAlive())
            Guarded(*target, [&] { call(*target); });
}

/// Returns the nearest object, from the widget upward, that takes touches. A list that is still scrolling fast takes precedence over
/// its content.
SceneObject* TargetOf(const Widget* widget) {
    SceneObject* target = nullptr;
    for (SceneObject* object = widget ? &widget->Object() : nullptr; object; object = object->Parent()) {
        const CanvasRoles roles(*object);
        if (roles.takesPointer && (!target || (roles.scroll && roles.scroll->IsFlying()))) target = object;
    }
    return target;
}

SceneObject* SceneObjectAt(Vec2 pixels, Vec3& point) {
    const Camera* camera = Camera::Main();
    if (!camera) return nullptr;
    const ScreenRay ray = camera->ScreenToRay(pixels);
    RayHit hit;
    if (!Physics::Raycast(ray.from, ray.direction, 500, hit)) return nullptr;
    point = hit.point;
    return &hit.collider->Object();
}

template<class Call> void NotifyScene(const Ref<IScenePointer>& scene, Call&& call) {
    if (const auto* component = dynamic_cast<const Component*>(scene.Target())) Guarded(*component, [&] { call(*scene); });
}

bool WantsDrag(const SceneObject& object, Vec2 direction) {
    for (const auto& component : object.Components())
        if (const auto* target = dynamic_cast<const PointerTarget*>(component.get()); target && target->IsRunning() && target->WantsDrag(direction))
            return true;
    return false;
}

/// True if the object handles drags and another finger is already holding it.
bool IsTaken(const SceneObject& object, int finger) {
    return (WantsDrag(object, {1, 0}) || WantsDrag(object, {0, 1})) &&
           std::ranges::any_of(presses, [&](const Hold& press) { return press.finger != finger && press.target == &object; });
}

bool TakesMouse(const Widget* widget) {
    const SceneObject* target = TargetOf(widget);
    return !target || !target->Get<KeyHint>();
}

void Begin(const Touch& touch, Vec2 point) {
    Hold press{touch.finger, point, {}, {}, {}};
    Vec3 worldPoint;
    if (Widget* widget = Canvas::WidgetAt(point); widget && (touch.finger >= FirstOwnFinger || TakesMouse(widget))) {
        press.widget = widget;
        SceneObject* target = TargetOf(widget);
        if (target && widget->IsInteractableInHierarchy() && !IsTaken(*target, touch.finger) && !IsSecondOfTwo(*target, touch.finger, point))
            press.target = target;
    } else {
        press.inScene = true;
        SceneObject* object = SceneObjectAt(touch.position, worldPoint);
        press.scene = object ? object->GetInParents<IScenePointer>() : nullptr;
    }
    std::erase_if(presses, [&](const Hold& old) { return old.finger == touch.finger; });
    presses.push_back(press);
    NotifyScene(press.scene, [&](IScenePointer& scene) { scene.OnScenePointerDown(worldPoint); });
    Notify(press.target, [&](PointerTarget& target) {
        if (target.IsRunning()) target.OnPointerDown(point);
    });
}

void Drag(Hold& press, Vec2 point) {
    const Vec2 moved = point - press.start;
    if (!press.isDragged && !press.inScene && moved.Length() > DragStart) { // the nearest object that handles drags takes over
        press.isDragged = true;
        const Widget* widget = press.widget ? press.widget.Get() : Canvas::WidgetAt(press.start); // a list may have replaced the pressed widget
        for (SceneObject* object = widget ? &widget->Object() : nullptr; object; object = object->Parent()) {
            if (!WantsDrag(*object, moved)) continue;
            if (press.target == object || IsTaken(*object, press.finger)) break;
            Notify(press.target, [&](PointerTarget& target) { target.OnPointerCancel(point); });
            press.target = object;
            Notify(press.target, [&](PointerTarget& target) { target.OnPointerDown(point); });
            break;
        }
    }
    const Ref<SceneObject> object = press.target; // a copy, since callbacks may change the list of presses
    if (!object || !CanInteract(*object)) return;
    Notify(object, [&](PointerTarget& target) { target.OnPointerDrag(point); });
}

void End(const Hold& press, const Touch& touch, Vec2 point) {
    const bool isCanceled = touch.phase == TouchPhase::Canceled;
    const Widget* over = Canvas::WidgetAt(point);
    if (press.scene) {
        Vec3 worldPoint;
        SceneObject* object = over || isCanceled ? nullptr : SceneObjectAt(touch.position, worldPoint);
        const bool inside = object && press.scene == object->GetInParents<IScenePointer>();
        NotifyScene(press.scene, [&](IScenePointer& scene) { scene.OnScenePointerUp(inside); });
    }
    const Ref<SceneObject> below = TargetOf(over);
    const bool inside = below && press.target == below;
    if (!isCanceled && (inside || !below)) {
        lastClick = below ? Click{below, below->Parent(), below->Name()} : Click();
        lastClick.point = point;
        lastClick.time = Time::RealNow();
    }
    Notify(press.target, [&](PointerTarget& target) {
        if (isCanceled) target.OnPointerCancel(point);
        else target.OnPointerUp(point, inside);
    });
    if (!inside && !isCanceled) Notify(below, [&](PointerTarget& target) { target.OnPointerDrop(point); });
}

bool TakesHeld(const SceneObject* object) {
    const auto* target = object ? object->Get<PointerTarget>() : nullptr;
    if (!target || !target->IsRunning() || !target->TakesHeld()) return false;
    const auto* button = dynamic_cast<const Button*>(target);
    return !button || button->IsInteractable();
}
/// True if the finger has slid onto another control that can be pressed without lifting the finger.
bool Slides(const Hold& press, Vec2 point) {
    const bool isMouse = press.finger < FirstOwnFinger; // a mouse drag that starts in the 3D scene doesn't press the controls that it crosses
    const SceneObject* held = press.target.Get();
    const bool isFree = !held || !held->IsActive(); // the finger holds nothing, or what it held is gone
    if (press.scene || (isFree ? isMouse : !TakesHeld(held) || WantsDrag(*held, {1, 0}))) return false;
    const SceneObject* below = TargetOf(Canvas::WidgetAt(point));
    return press.target != below && TakesHeld(below);
}

/// Returns the box of the button under the mouse; null while a mouse button is down, or while the player uses touch or arrow keys
/// instead.
Box* BoxUnderMouse() {
    if (!Input::HasMouse() || Input::HasFingers() || !Input::Touches().empty() || Focus::Get()) return nullptr;
    const Widget* widget = Canvas::WidgetAt(Canvas::FromPixels(Input::Pointer()));
    const SceneObject* object = TakesMouse(widget) ? TargetOf(widget) : nullptr;
    const auto* button = object ? object->Get<Button>() : nullptr;
    Box* box = button && button->IsInteractable() ? object->Get<Box>() : nullptr;
    return box && box->radius > 0 ? box : nullptr; // a box without rounded corners is the backdrop of a window
}

void LightUp(Box* box) {
    static Ref<Box> lit;
    if (lit == box) return;
    if (lit) lit->isUnderMouse = false;
    if (box) box->isUnderMouse = true;
    lit = box;
}

void UpdateKeys() {
    takenKeys.clear();
    for (size_t i = 0; i < keyPresses.size();) {
        if (Input::KeyHeld(keyPresses[i].key)) {
            ++i;
            continue;
        }
        const KeyPress press = keyPresses[i];
        keyPresses.erase(keyPresses.begin() + std::ptrdiff_t(i));
        takenKeys.push_back(press.key);
        if (press.button) Guarded(*press.button, [&] { press.button->OnPointerUp({}, Reachable(press.button->Object())); });
    }
    if (IsIgnoring()) return;
    SceneObject* focus = Focus::Get();
    if (Input::KeyDown("Return") && !TextInput::HasKeyboard()) {
        if (Button* button = focus ? focus->Get<Button>() : MainButton()) {
            keyPresses.push_back({"Return", button});
            Guarded(*button, [&] { button->OnPointerDown({}); });
        } else if (focus) {
            Focus::Tap();
        }
    }
    const auto keyFor = [focus](const Button* button) -> const std::string* {
        const auto key = std::ranges::find_if(button->Keys(), [&](const std::string& each) {
            if (focus && Focus::Takes(each)) return false;
            return (Input::KeyDown(each) || (Input::KeyHeld(each) && button->TakesHeld() && !button->IsPressed())) &&
                   (!TextInput::HasKeyboard() || each == "Escape");
        });
        return key == button->Keys().end() ? nullptr : &*key;
    };
    if (std::ranges::none_of(Button::WithKeys(), keyFor)) return;
    const std::vector<Button*> buttons = Button::WithKeys(); // a copy, since a press may enable or disable buttons
    for (Button* each : buttons) {
        const Ref<Button> button = each;
        if (!button || !button->IsRunning()) continue;
        const std::string* key = keyFor(each);
        const auto isPressed = [&](const KeyPress& press) { return press.key == *key && press.button == button; };
        if (!key || std::ranges::any_of(keyPresses, isPressed) || !Reachable(button->Object())) continue;
        keyPresses.push_back({*key, button});
        Guarded(*button, [&] { button->OnPointerDown({}); });
    }
}
}

bool CanInteract(const SceneObject& object) {
    const auto* widget = object.GetInParents<Widget>();
    return object.IsActive() && (!widget || widget->IsInteractableInHierarchy());
}

const Widget* Reachable(const SceneObject& object) {
    const auto* widget = object.GetInParents<Widget>();
    if (!widget || !object.IsActive() || !CanvasRoles(object).takesPointer) return nullptr;
    const auto* button = object.Get<Button>();
    if (button && !button->IsInteractable()) return nullptr;
    return TargetOf(Canvas::WidgetAt(widget->Center())) == &object ? widget : nullptr;
}

Button* MainButton() {
    Button* best = nullptr;
    std::pair<bool, float> highest;
    for (Button* button : Scenes::FindAll<Button>()) {
        const auto* box = button->Get<Box>();
        if (!box || !box->GetStyle().isMain || !button->IsRunning()) continue;
        const Widget* widget = Reachable(button->Object());
        if (!widget) continue;
        const std::pair rank(box->GetStyle().isFirst, widget->Center().x - widget->Center().y);
        if (best && rank <= highest) continue;
        best = button;
        highest = rank;
    }
    return best;
}

void Update() {
    for (const Touch& touch : Input::Touches()) {
        const Vec2 point = Canvas::FromPixels(touch.position);
        if (touch.phase == TouchPhase::Began) {
            const bool isSimulated = touch.finger % Input::FirstFinger >= FirstOwnFinger;
            if (isSimulated || !IsIgnoring()) Begin(touch, point);
            continue;
        }
        const auto found = std::ranges::find(presses, touch.finger, &Hold::finger);
        if (found == presses.end()) continue;
        const bool isDown = touch.phase == TouchPhase::Moved || touch.phase == TouchPhase::Stationary;
        if (isDown && Slides(*found, point)) {
            const Ref<SceneObject> before = found->target;
            Notify(before, [&](PointerTarget& target) { target.OnPointerCancel(point); });
            Begin(touch, point);
            continue;
        }
        if (touch.phase == TouchPhase::Moved) Drag(*found, point);
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) {
            const Hold press = *found;
            presses.erase(found);
            End(press, touch, point);
        }
    }
    Focus::Update();
    UpdateKeys();
    LightUp(BoxUnderMouse());
}

void IgnoreFor(float seconds) { ignoredUntil = Time::RealNow() + double(seconds); }
bool IsIgnoring() { return Time::RealNow() < ignoredUntil; }

bool BeganInScene(int finger) {
    const auto found = std::ranges::find(presses, finger, &Hold::finger);
    if (found == presses.end()) return false;
    const bool isGone = !found->widget || !found->widget->Object().IsActive();
    return found->inScene || (isGone && !Canvas::WidgetAt(found->start));
}

bool IsOver(const Widget& widget) {
    const auto covers = [&](Vec2 pixels) {
        const Vec2 point = Canvas::FromPixels(pixels);
        if (!widget.Object().IsActive() || !widget.Contains(point)) return false;
        const Widget* top = Canvas::WidgetAt(point);
        return !top || top->GetTransform().IsChildOf(widget.GetTransform());
    };
    bool isDown = false; // a finger or mouse button is down: then it doesn't matter where the mouse hovers
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) continue;
        if (covers(touch.position)) return true;
        isDown = true;
    }
    return !isDown && Input::HasMouse() && covers(Input::Pointer());
}

bool Press(std::string_view name) {
    bool isPressed = false;
    Scenes::Walk([&](SceneObject& object) {
        isPressed = object.Name() == name && Press(object);
        return !isPressed;
    });
    return isPressed;
}
bool Press(SceneObject& object) {
    const Widget* widget = Reachable(object);
    if (widget) Tap(widget->Center());
    return widget;
}
void Tap(Vec2 point) {
    static int count = 0; // gives each tap its own finger id, different from real fingers and other taps in this frame
    const int finger = FirstOwnFinger + ++count % 100 + (Input::HasFingers() ? Input::FirstFinger : 0);
    Input::TouchDown(point * Canvas::Scale(), finger);
    Input::TouchUp(finger);
}
bool HasTaken(std::string_view key) { return std::ranges::find(takenKeys, key) != takenKeys.end(); }
std::vector<SceneObject*> Pressable() {
    std::vector<SceneObject*> found;
    Scenes::Walk([&](SceneObject& object) {
        if (Reachable(object)) found.push_back(&object);
        return true;
    });
    return found;
}
}
