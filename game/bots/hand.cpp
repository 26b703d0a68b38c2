#include "game/bots/hand.h"

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll.h"
#include "game/map/map_controller.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int DragFrames = 12;

/// Returns a path such as "Screens/Boxes/Slots/BoxSlot 2/Open".
std::string PathOf(const SceneObject& object) {
    std::string path;
    for (const SceneObject* each = &object; each; each = each->Parent()) {
        int index = 0;
        if (const SceneObject* parent = each->Parent())
            while (&parent->GetTransform().Child(index).Object() != each) ++index;
        path = each->Name() + (index > 0 ? " " + std::to_string(index) : "") + (path.empty() ? "" : "/") + path;
    }
    return path;
}

/// Whether the object has that name: "Film/But" is a `But` below a `Film`, "Day*" any name that starts with "Day".
bool IsCalled(const SceneObject& object, std::string_view name) {
    const size_t line = name.find('/');
    const std::string_view own = name.substr(line + 1);
    const bool isCalled = own.ends_with('*') ? object.Name().starts_with(own.substr(0, own.size() - 1)) : object.Name() == own;
    if (!isCalled || line == std::string_view::npos) return isCalled;
    for (const SceneObject* each = object.Parent(); each; each = each->Parent())
        if (each->Name() == name.substr(0, line)) return true;
    return false;
}
}

void Hand::Drag(Vec2 from, Vec2 to) {
    _at = from;
    _step = (to - from) * (1.0f / DragFrames);
    _steps = DragFrames;
    Input::TouchDown(from);
}
bool Hand::Move() {
    if (_steps == 0) return false;
    _at = _at + _step;
    if (--_steps > 0) Input::TouchMove(_at);
    else Input::TouchUp();
    return true;
}

void Hand::Look() {
    _pressable = Pointers::Pressable();
    std::erase_if(_pressable, [](const SceneObject* each) { return !each->Get<Button>(); });
    for (const SceneObject* button : _pressable)
        if (std::string path = PathOf(*button); onMeet && _met.insert(path).second) onMeet(path);
}
std::string Hand::Describe() const {
    std::string free;
    for (const SceneObject* button : _pressable) free += (free.empty() ? "" : "; ") + PathOf(*button);
    return free;
}

bool Hand::IsMarked(const SceneObject& object) {
    for (const Widget* widget : object.GetAllInChildren<Widget>()) {
        const std::string& name = widget->Object().Name();
        const bool isMark = name.ends_with("Marker") || name.ends_with("Flag") || name.ends_with("Notifi") || name.starts_with("marker");
        if (isMark && widget->Object().IsActive() && widget->ShownOpacity() > 0.5f) return true;
    }
    return false;
}
bool Hand::IsMarked(std::string_view button) const {
    const SceneObject* found = Find(button);
    return found && IsMarked(*found);
}

bool Hand::IsDue(const SceneObject& object, double pause) const {
    if (pause <= 0) return true;
    const auto last = _pressed.find(PathOf(object));
    return last == _pressed.end() || Time::RealNow() >= last->second + pause;
}
SceneObject* Hand::Find(std::string_view button, double pause, bool marked) const {
    const auto found = std::ranges::find_if(
        _pressable, [&](const SceneObject* each) { return IsCalled(*each, button) && IsDue(*each, pause) && (!marked || IsMarked(*each)); });
    return found == _pressable.end() ? nullptr : *found;
}

void Hand::Remember(const std::string& button, bool wasPressed) { (wasPressed ? _known : _met).insert(button); }
void Hand::Note(const SceneObject& object) {
    _pressed[PathOf(object)] = Time::RealNow();
    _known.insert(PathOf(object));
    if (onPress) onPress(PathOf(object));
}

bool Hand::Press(std::string_view button, double pause) {
    SceneObject* found = Find(button, pause);
    return found && Press(*found);
}
bool Hand::PressMarked(std::string_view button, double pause) {
    SceneObject* found = Find(button, pause, true);
    return found && Press(*found);
}
bool Hand::PressNew(std::string_view button) {
    const auto found =
        std::ranges::find_if(_pressable, [&](const SceneObject* each) { return IsCalled(*each, button) && !_known.contains(PathOf(*each)); });
    return found != _pressable.end() && Press(**found);
}
bool Hand::Press(SceneObject& object, double pause) {
    if (!object.IsActive() || !IsDue(object, pause)) return false;
    if (Pointers::Press(object)) {
        Note(object);
        return true;
    }
    const auto* widget = object.GetInParents<Widget>();
    const auto* list = object.GetInParents<ScrollView>();
    const auto* view = list ? list->Get<Widget>() : nullptr;
    if (!widget || !view) return false;
    const Vec2 offset = view->Center() - widget->Center();
    const float along = list->isHorizontal ? offset.x : offset.y, size = list->isHorizontal ? view->Width() : view->Height();
    if (std::abs(along) < size * 0.1f) return false; // already near the list's center: scrolling won't uncover the object
    const float far = std::clamp(along, -size * 0.4f, size * 0.4f);
    const Vec2 half = list->isHorizontal ? Vec2{far / 2, 0} : Vec2{0, far / 2};
    Drag((view->Center() - half) * Canvas::Scale(), (view->Center() + half) * Canvas::Scale());
    return true;
}

bool Hand::TapLevel(int pack, int level) {
    const auto* map = Map_Controller::Instance();
    const Map_Level_Item* item = map ? map->Planet->GetLevel_ItemByPackAndLevel(pack, level) : nullptr;
    if (!item || !Camera::Main()) return false;
    const Vec3 onScreen = Camera::Main()->WorldToScreen(item->Top());
    const Vec3 globe = Camera::Main()->WorldToScreen(map->Planet->GetTransform().Position());
    const float width = float(Renderer::Width()), height = float(Renderer::Height());
    const Vec2 center{width / 2, height / 2}, toCenter = center - Vec2{onScreen.x, onScreen.y};
    if (Canvas::IsOverCanvas(center)) return false;
    const bool isNear =
        onScreen.z > 0 && onScreen.z < globe.z - 3 && onScreen.x > width * 0.1f && onScreen.x < width * 0.9f && onScreen.y > 0 && onScreen.y < height;
    if (isNear && !Canvas::IsOverCanvas({onScreen.x, onScreen.y})) {
        Input::TouchDown({onScreen.x, onScreen.y});
        Input::TouchUp();
        if (onPress) onPress("Globe/" + item->Object().Name());
        return true;
    }
    const Vec2 half{std::clamp(toCenter.x, -width * 0.3f, width * 0.3f) / 2, std::clamp(toCenter.y, -height * 0.3f, height * 0.3f) / 2};
    Drag(center - half, center + half); // the globe follows the finger
    return true;
}
