#include "game/tutorial/tutorial_ui.h"

#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "engine/ui/pointers.h"
#include "engine/ui/visuals.h"
#include "game/contracts/top_bar.h"
#include "game/foundation/localization.h"

COMPONENT(ArrowTutorial)
COMPONENT(GizmoTutorial)
COMPONENT(ShadeTutorial)
COMPONENT(ItemUISkipTutorial)
COMPONENT(TutorialUI)

void ArrowTutorial::PointAt(const Widget* target) {
    _target = target;
    if (!target) _hand->Object().SetActive(false);
}

void ArrowTutorial::OnLateFrame() {
    const bool isSeen = _target && _target->IsRunning() && _target->ShownOpacity() > 0.5f;
    _hand->Object().SetActive(isSeen);
    if (!isSeen) return;
    const float screen = Canvas::FromPixels({float(Renderer::Width()), 0}).x;
    const float side = _target->Center().x > screen * 0.6f ? -1 : 1; // on the side where there is more room
    _hand->MoveTo(_target->CanvasTransform() * Vec2{side > 0 ? _target->Width() : 0, _target->Height() / 2});
    _hand->GetTransform().SetLocalScale({-side, 1, 1});
}

void GizmoTutorial::Do(const Data& data) {
    if (data.action != Actions::None) Do(data.action);
    else if (data.text.empty()) return;
    if (data.placeHolder) GetTransform().SetParent(data.placeHolder.Get(), false);
    _printingText = Localizator::ByKey(data.text);
    if (_currentAction != Actions::Shift) PrintText(_printingText);
}

void GizmoTutorial::Do(Actions action) {
    static constexpr std::string_view Triggers[] = {"is_LEFT", "is_RIGHT", "is_SHIFT", "is_OFF"};
    _currentAction = action;
    _animator->SetBool(AnimatorParams::IsOn, action != Actions::Hide);
    _animator->SetTrigger(Triggers[size_t(action)]);
}

void GizmoTutorial::PrintText(const std::string& text) {
    _printingTextCor.Stop();
    _txt->SetText("");
    if (!text.empty()) _printingTextCor = Start(Print(text));
}

Routine GizmoTutorial::Print(std::string text) {
    co_await RealSeconds(_delayPrintingText);
    Sound::PlayOnce("event:/UI/hint");
    for (size_t end = 1; end <= text.size(); ++end) {
        if (end < text.size() && (uint8_t(text[end]) & 0xC0) == 0x80) continue; // inside a multi-byte character
        // The rest is invisible but present, so that words don't jump to the next line while being typed.
        _txt->SetText(end < text.size() ? text.substr(0, end) + "<color=#00000000>" + text.substr(end) : text);
        co_await RealSeconds(1 / _speedPrintingText);
    }
}

void ShadeTutorial::Show(Type type) {
    HideShade();
    _types[type]->Show();
}
void ShadeTutorial::HideShade() {
    for (const auto& [type, panel] : _types._keyValuePairs) panel->Hide();
}
bool ShadeTutorial::IsShowed() const {
    return std::ranges::any_of(_types._keyValuePairs, [](const auto& pair) { return pair._value->IsShowed(); });
}

void ShadeTutorial::AddObjectToExludeShade(Widget& widget) {
    _objectsExludeShade.push_back({&widget, widget.lift});
    widget.lift += Lift;
}
void ShadeTutorial::PutBack(const UIElement& element) {
    if (element.widget) element.widget->lift = element.lift;
}
void ShadeTutorial::RemoveObjectExludeShade(const Widget& widget) {
    const auto found = std::ranges::find_if(_objectsExludeShade, [&](const UIElement& element) { return element.widget == &widget; });
    if (found == _objectsExludeShade.end()) return;
    PutBack(*found);
    _objectsExludeShade.erase(found);
}
void ShadeTutorial::RemoveAllObjectExludeShade() {
    for (; !_objectsExludeShade.empty(); _objectsExludeShade.pop_back()) PutBack(_objectsExludeShade.back());
}

void ItemUISkipTutorial::OnCreated() {
    Get<Button>()->onDown.Add(*this, [this] { SetHeld(true); });
    Get<Button>()->onUp.Add(*this, [this] { SetHeld(false); });
}
void ItemUISkipTutorial::SetHeld(bool held) {
    if (!held && _isHold && _currentTimeHold < _timeHold) _reminder = Start(Remind()); // a tap isn't enough
    _isHold = held;
    _currentTimeHold = 0;
    _imgHoldFill->SetValue(0);
}
Routine ItemUISkipTutorial::Remind() {
    _caption->SetKey("HOLD");
    co_await RealSeconds(2);
    _caption->SetKey("SKIP");
}
void ItemUISkipTutorial::OnFrame() {
    if (!_isHold) return;
    _currentTimeHold += Time::RealDelta();
    _imgHoldFill->SetValue(_currentTimeHold / _timeHold);
    if (_currentTimeHold <= _timeHold) return;
    SetHeld(false);
    onSkip();
}
void ItemUISkipTutorial::Do(VisualActions action) {
    if (action == VisualActions::None) return;
    _reminder.Stop();
    _caption->SetKey("SKIP");
    Get<Animator>()->SetBool(AnimatorParams::IsOn, action != VisualActions::Hide);
    Get<Animator>()->SetBool("is_LEFT", action == VisualActions::ShowLeft);
    if (TopBar()) TopBar()->MakeRoomForTutorial(action == VisualActions::ShowRight);
}

/// Lets the Return key press the first widget that the lesson hasn't dimmed. Does nothing if a screen's main button isn't dimmed,
/// since that reacts to the Return key by itself.
void TutorialUI::OnFrame() {
    if (!Shade->IsShowed() || !Input::KeyDown("Return") || Focus::Get()) return;
    auto free = Pointers::Pressable();
    std::erase(free, &ItemUISkipTutorial->Object());
    const auto isMain = [](const SceneObject* object) { return object->Get<Box>() && object->Get<Box>()->GetStyle().isMain; };
    if (!free.empty() && std::ranges::none_of(free, isMain)) Pointers::Press(*free.front());
}
