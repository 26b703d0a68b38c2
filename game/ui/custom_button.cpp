#include "game/ui/custom_button.h"

#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/ui/visuals.h"

COMPONENT(ButtonWithAction)
COMPONENT(PanelMarkerController)
COMPONENT(NewMarkerController)
COMPONENT(CustomButton)
COMPONENT(ItemButton)
COMPONENT(TouchOverHandler)
COMPONENT(TouchHandler)

void ButtonStateManager::SwitchState(States state) {
    _current = state;
    if (!_box) return;
    const auto* own = _statesSprites.GetInspectorKeyValuePairByKey(state);
    _box->style = own ? own->_value : state == States::Selected ? "selected" : state == States::UnActive ? "cannot" : _normalStyle;
}

void ButtonWithAction::OnCreated() {
    if (!_btn) _btn = GetInChildren<::Button>();
    PassOn(_btn->onClick, _onClick);
}
void ButtonWithAction::PassOn(Event<>& from, const Event<>& to) {
    from.Add(*this, [this, &to] {
        if (IsRunning()) to();
    });
}

void CustomButton::OnCreated() {
    ButtonWithAction::OnCreated();
    if (!_panel) return;
    PassOn(_panel->onShow(), _onShow);
    PassOn(_panel->onHide(), _onHide);
}

void ItemButton::Init(std::function<void()> onPressActive, std::function<void()> onPressInActive) {
    btnStateActive->onClick.Add(*this, std::move(onPressActive));
    btnStateInActive->onClick.Add(*this, std::move(onPressInActive));
}

void ItemButton::SetState(bool active) {
    btnStateActive->Object().SetActive(active);
    btnStateInActive->Object().SetActive(!active);
}

bool TouchOverHandler::IsTouchOver() const {
    const auto* area = Get<Widget>();
    return area && IsRunning() && Pointers::IsOver(*area);
}

void TouchHandler::OnFrame() {
    if (Input::Touches().empty()) return;
    const Touch touch = Input::Touches().front();
    CurCursorPos = touch.position;
    if (std::exchange(_finger, touch.finger) != touch.finger) _prevPos = CurCursorPos; // a new finger: its distance to the old one isn't a drag
    if (touch.phase == TouchPhase::Began) {
        _isDrag = false;
        onTouch(CurCursorPos);
    } else if (touch.phase == TouchPhase::Moved) {
        const Vec2 delta = _prevPos - touch.position;
        if (std::abs(delta.x) > _minDistToDrag || std::abs(delta.y) > _minDistToDrag) _isDrag = true;
        if (_isDrag && Pointers::BeganInScene(touch.finger)) onDraging({delta.x / float(Renderer::Width()), delta.y / float(Renderer::Height())});
    } else if (touch.phase == TouchPhase::Ended) {
        if (!_isDrag) onTapSceen();
        _isDrag = false;
        onUnTouch(CurCursorPos);
    }
    _prevPos = CurCursorPos;
}
