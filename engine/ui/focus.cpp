#include "engine/ui/focus.h"

#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/painter.h"
#include "engine/ui/scroll.h"
#include "engine/ui/visuals.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

INTERFACE(IFocusPlace)

namespace Focus {
namespace {
constexpr float Whole = 0.6f; // fraction of the screen; larger objects are backdrops or accept a tap anywhere, so they are never highlighted
constexpr double Rebuilt = 1; // seconds that a list may take to rebuild its rows
constexpr double Steered = 1; // seconds after steering in which arrow keys don't show the highlight, since they were meant for the car
constexpr double FirstRepeat = 0.4, NextRepeat = 0.12; // seconds until a held key repeats for the first time, and between repeats
constexpr float SliderStep = 0.1f;                     // how far a key press moves a slider, as a fraction of its track

struct Target {
    Ref<SceneObject> object, parent;
    Ref<SceneObject> list; // the scrolling list around the object, or else its parent
    std::string name;
    Vec2 center;
    double seen; // when the object was last highlighted, in real seconds
};
/// The highlighted object of each open window, the topmost window last. Only the topmost one that can be reached is shown.
std::vector<Target> targets;
bool isLeaving = false; // the highlight disappears in the next frame; until then, other code sees that Return was handled
Vec2 mouse;
double steeredAt = -Steered, repeatAt = 0;
const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] { targets.clear(), steeredAt = -Steered; });

Rect BoxOf(const Widget& widget) {
    const Vec2 a = widget.CanvasTransform() * Vec2{}, b = widget.CanvasTransform() * Vec2{widget.Width(), widget.Height()};
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
}

/// Returns where the object can be pressed right now; empty if it can't.
std::optional<Rect> BoxOf(const SceneObject& object) {
    if (const Widget* widget = Pointers::Reachable(object)) return BoxOf(*widget);
    const auto* target = object.IsActive() ? object.Get<IFocusPlace>() : nullptr;
    const auto pixels = target ? target->FocusPlace() : std::nullopt;
    if (!pixels) return {};
    const float rim = pixels->width / 4; // objects closer to the edge than this are hardly visible
    const Rect picture{rim, rim, float(Renderer::Width()) - 2 * rim, float(Renderer::Height()) - 2 * rim};
    if (!picture.Contains(pixels->Center()) || Canvas::IsOverCanvas(pixels->Center())) return {};
    const Vec2 corner = Canvas::FromPixels({pixels->x, pixels->y}), size = Canvas::FromPixels({pixels->width, pixels->height});
    return Rect{corner.x, corner.y, size.x, size.y};
}

struct Choice {
    SceneObject* object;
    Rect box;
};

void Add(std::vector<Choice>& choices, SceneObject& object, const Rect& box) {
    if (object.Get<ScrollView>() || object.Get<ScrollBar>()) return;
    const float across = float(Renderer::Width()) / Canvas::Scale(), up = float(Renderer::Height()) / Canvas::Scale();
    if (box.width < across * Whole || box.height < up * Whole) choices.push_back({&object, box});
}

/// Returns everything that can be pressed right now, and the buttons that are scrolled out of view in the list around `from`.
std::vector<Choice> Choices(const SceneObject* from) {
    std::vector<Choice> choices;
    Scenes::Walk([&](SceneObject& object) {
        if (const auto box = BoxOf(object)) Add(choices, object, *box);
        return true;
    });
    const auto* list = from ? from->GetInParents<ScrollView>() : nullptr;
    const auto* window = list ? list->Get<Widget>() : nullptr;
    if (!window || list->Range() <= 0) return choices;
    const Rect seen = BoxOf(*window);
    for (Button* button : Scenes::FindAll<Button>())
        if (const auto* widget = button->GetInParents<Widget>();
            widget && button->IsInteractable() && button->GetTransform().IsChildOf(list->GetTransform()) && !seen.Contains(widget->Center()))
            Add(choices, button->Object(), BoxOf(*widget));
    return choices;
}

constexpr float Detour = 600; // extra distance, in units, of objects in other rows, so that Left and Right stay in the same row

/// Distance from one box to another in one of the four directions. Boxes that are off to the side count as farther away, those in
/// other directions as infinitely far. Boxes are fully in the same row if at least half of the smaller one is beside the other.
float Distance(const Rect& from, const Rect& to, Vec2 direction) {
    const auto between = [](float low, float length, float otherLow, float otherLength) {
        return std::max(otherLow - low - length, low - otherLow - otherLength);
    };
    const float across = between(from.x, from.width, to.x, to.width), up = between(from.y, from.height, to.y, to.height);
    const Vec2 toCenter = to.Center() - from.Center();
    const bool isLevel = direction.y == 0;
    const float along = isLevel ? across : up, aside = isLevel ? up : across;
    const float least = isLevel ? std::min(from.width, to.width) : std::min(from.height, to.height);
    if (toCenter.x * direction.x + toCenter.y * direction.y <= 0 || along < -least / 2) return std::numeric_limits<float>::infinity();
    const float otherRow = !isLevel ? 0 : aside > 0 ? 1 : std::max(0.0f, 0.5f + aside / std::min(from.height, to.height));
    return std::max(along, 0.0f) + 2 * std::max(aside, 0.0f) + Detour * otherRow + 0.2f * std::abs(isLevel ? toCenter.y : toCenter.x);
}

void Put(const Choice& choice) {
    SceneObject& object = *choice.object;
    if (const auto* widget = object.GetInParents<Widget>())
        for (SceneObject* each = object.Parent(); each; each = each->Parent())
            if (auto* list = each->Get<ScrollView>()) list->Show(*widget, 30);
    while (!targets.empty() && (!targets.back().object || BoxOf(*targets.back().object))) targets.pop_back();
    const auto* list = object.GetInParents<ScrollView>();
    targets.push_back(
        {&object, object.Parent(), list ? &list->Object() : object.Parent(), std::string(object.Name()), choice.box.Center(), Time::RealNow()});
    Sound::PlayOnce("event:/UI/ui_tab");
}

/// Returns the fraction of the smaller box's height that is level with the other box; 0 if one of them is above the other.
float Beside(const Rect& a, const Rect& b) {
    if (a.x < b.x + b.width && b.x < a.x + a.width) return 0;
    const float shared = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
    return std::max(0.0f, shared / std::min(a.height, b.height));
}

/// Returns the nearest choice in the given direction; null if it is farther away than `farthest`. Left and Right lead from one scene
/// object to another, rather than to a button in front of the scene. Up and Down lead from a button to one above or below it, rather
/// than to one that is nearly beside it.
const Choice* Next(const std::vector<Choice>& choices, const Choice& from, Vec2 direction, float farthest = std::numeric_limits<float>::max()) {
    const bool isInScene = from.object->Get<IFocusPlace>(), isLevel = direction.y == 0;
    const auto distance = [&](const Choice& choice) {
        const float detour = isLevel ? float(isInScene && !choice.object->Get<IFocusPlace>()) : isInScene ? 0 : Beside(from.box, choice.box);
        return Distance(from.box, choice.box, direction) + Detour * detour;
    };
    const auto nearest = std::ranges::min_element(choices, {}, distance);
    return nearest != choices.end() && distance(*nearest) <= farthest ? &*nearest : nullptr;
}

bool IsGone(const Target& target) { return !target.object || !target.object->IsActive(); }

/// Returns the choice next to the last highlighted object if that has disappeared or can't be pressed any more, such as a product that
/// is sold out. Returns null if there is no such object, or if something covers its place.
const Choice* NextFromLastPlace(const std::vector<Choice>& choices, Vec2 direction) {
    if (targets.empty() || !targets.back().list) return nullptr;
    const Target& last = targets.back();
    const auto* button = last.object ? last.object->Get<Button>() : nullptr;
    if (!IsGone(last) && (!button || button->IsInteractable())) return nullptr;
    const Widget* top = Canvas::WidgetAt(last.center);
    if (!top || !top->GetTransform().IsChildOf(last.list->GetTransform())) return nullptr;
    return Next(choices, {last.list.Get(), {last.center.x, last.center.y, 0, 0}}, direction);
}

/// Shows the highlight when an arrow key is pressed. It starts next to the button that Return would press, in the key's direction, or
/// on that button if nothing is next to it. If Return would press no button, it starts on the object nearest to the center of the
/// screen, preferably not a back button.
void Begin(Vec2 direction) {
    const std::vector<Choice> choices = Choices(nullptr);
    if (const Choice* next = NextFromLastPlace(choices, direction)) return Put(*next);
    if (choices.size() < 2) return;
    const Button* main = Pointers::MainButton();
    const Vec2 center = Vec2{float(Renderer::Width()), float(Renderer::Height())} / (2 * Canvas::Scale());
    const auto distance = [&](const Choice& choice) {
        constexpr float Far = 10000;
        const auto* button = choice.object->Get<Button>();
        if (button && button == main) return -1.0f;
        const bool leadsBack = button && std::ranges::find(button->Keys(), "Escape") != button->Keys().end();
        return (choice.box.Center() - center).Length() + (leadsBack ? Far : 0);
    };
    const Choice& first = *std::ranges::min_element(choices, {}, distance);
    const Choice* neighbor = main ? Next(choices, first, direction, Detour) : nullptr;
    Put(neighbor ? *neighbor : first);
}

void Move(SceneObject& from, Vec2 direction) {
    if (auto* slider = from.Get<Slider>(); slider && direction.x != 0) {
        slider->SetValue(slider->Value() + direction.x * SliderStep);
        return;
    }
    const std::vector<Choice> choices = Choices(&from);
    if (const Choice* next = Next(choices, {&from, BoxOf(from).value_or(Rect{})}, direction)) Put(*next);
}

/// True if the button is visible and uncovered, even if it can't be pressed right now.
bool IsShown(const Button& button) {
    const auto* widget = button.IsRunning() ? button.GetInParents<Widget>() : nullptr;
    const Widget* top = widget ? Canvas::WidgetAt(widget->Center()) : nullptr;
    return top && top->GetTransform().IsChildOf(widget->GetTransform());
}
bool IsSteering() {
    return std::ranges::any_of(Button::WithKeys(), [](const Button* button) {
        return dynamic_cast<const HoldButton*>(button) && button->IsRunning() && Pointers::Reachable(button->Object());
    });
}
bool HasButton(std::string_view key) {
    return std::ranges::any_of(Button::WithKeys(), [key](const Button* button) {
        return std::ranges::find(button->Keys(), key) != button->Keys().end() && IsShown(*button);
    });
}

constexpr std::pair<std::string_view, Vec2> Arrows[] = {{"Left", {-1, 0}}, {"Right", {1, 0}}, {"Up", {0, 1}}, {"Down", {0, -1}}};

/// Returns the direction of an arrow key that was pressed or repeats in this frame; zero if there is none.
Vec2 ArrowDirection(std::string_view& pressed) {
    for (const auto& [key, direction] : Arrows) {
        const bool isNew = Input::KeyDown(key);
        if (!isNew && (!Input::KeyHeld(key) || targets.empty() || Time::RealNow() < repeatAt)) continue;
        repeatAt = Time::RealNow() + (isNew ? FirstRepeat : NextRepeat);
        pressed = key;
        return direction;
    }
    return {};
}

/// Finds the object that has replaced the highlighted one, since lists may rebuild or rearrange their rows: the object with the same
/// name at the same position, or else the only one with this name in the list.
SceneObject* FindAgain(const Target& target) {
    SceneObject* moved = nullptr;
    int count = 0;
    for (SceneObject* object : Pointers::Pressable()) {
        if (object->Name() != target.name) continue;
        const auto* widget = object->GetInParents<Widget>();
        if ((widget->Center() - target.center).Length() < widget->Width() / 2) return object;
        if (target.parent != object->Parent()) continue;
        moved = object;
        ++count;
    }
    return count == 1 ? moved : nullptr;
}

/// Removes objects that are destroyed or inactive, except the last one while its list is visible, since the next arrow key continues
/// from its place. Covered objects stay, to be highlighted again later.
void Tidy() {
    if (targets.empty()) return;
    const bool isRecent = Time::RealNow() <= targets.back().seen + Rebuilt;
    if (Target& last = targets.back(); IsGone(last) ? isRecent : last.object->Name() != last.name) // lists name their rows after what they show
        if (SceneObject* same = FindAgain(last)) last.object = same;
    std::erase_if(targets, [&](const Target& target) {
        const bool isKept = &target == &targets.back() && (isRecent || (target.list && target.list->IsActive()));
        return IsGone(target) && !isKept;
    });
}
}

void Update() {
    const bool isMoved = Input::HasMouse() && Input::Pointer() != std::exchange(mouse, Input::Pointer());
    const SceneObject* now = Get();
    const std::optional<Rect> here = now ? BoxOf(*now) : std::nullopt;
    const bool isTouched = here && std::ranges::any_of(Input::Touches(), [&](const Touch& touch) {
                               return touch.phase == TouchPhase::Began && !here->Contains(Canvas::FromPixels(touch.position));
                           });
    // Clearing it while the player drives keeps the next pause from starting on the button that was highlighted in the last one.
    if (isMoved || isTouched || std::exchange(isLeaving, false) || (!targets.empty() && IsSteering())) targets.clear();
    Tidy();
    std::string_view key;
    const Vec2 direction = ArrowDirection(key);
    if (direction == Vec2{} || TextInput::HasKeyboard()) return;
    if (IsSteering()) {
        targets.clear();
        steeredAt = Time::RealNow();
    } else if (SceneObject* from = Get()) {
        Move(*from, direction);
    } else if (!HasButton(key) && Time::RealNow() > steeredAt + Steered) {
        Begin(direction);
    }
}

SceneObject* Get() {
    for (size_t i = targets.size(); i-- > 0;)
        if (SceneObject* object = targets[i].object.Get(); const auto box = object ? BoxOf(*object) : std::nullopt) {
            targets[i].center = box->Center();
            targets[i].seen = Time::RealNow();
            return object;
        }
    return nullptr;
}

void Clear() { targets.clear(); }

void Tap() {
    const SceneObject* object = Get();
    const std::optional<Rect> box = object ? BoxOf(*object) : std::nullopt;
    if (!box) return;
    Pointers::Tap(box->Center());
    isLeaving = object->Get<IFocusPlace>();
}

bool Takes(std::string_view key) {
    return key == "Return" || std::ranges::any_of(Arrows, [key](const auto& arrow) { return arrow.first == key; });
}

void Paint(Painter& painter) {
    const SceneObject* object = Get();
    const std::optional<Rect> area = object ? BoxOf(*object) : std::nullopt;
    if (!area) return;
    const bool isInScene = object->Get<IFocusPlace>();
    const float thickness = isInScene ? area->width / 150 : 1; // a thin line would be lost in the scene
    const float gap = 6 * thickness, line = 7 * thickness, shade = 4 * thickness;
    const auto* box = object->Get<Box>();
    const float lip = box ? box->lip : 0, radius = box ? box->radius : isInScene ? area->width / 2 : 16;
    const Style& style = Style::Get("ring");
    const auto ring = [&](float outside, float width, Color color) {
        const Color none = Color::Hex(0, 0);
        painter.Box({area->x - outside, area->y - outside - lip, area->width + 2 * outside, area->height + lip + 2 * outside},
                    {none, none, radius + outside, width, color});
    };
    painter.SetTransform({}, 1);
    ring(gap + line + shade, line + 2 * shade, style.lip);
    ring(gap + line, line, style.edge.value_or(style.text));
}
}
