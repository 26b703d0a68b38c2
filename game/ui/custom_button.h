#pragma once

#include "engine/ui/controls.h"
#include "game/foundation/inspector_map.h"
#include "game/ui/panel.h"

#include <functional>
#include <string>

/// Shows the state of a button by the style of its box.
class ButtonStateManager {
public:
    CLASS_ENUM(States, Normal, Selected, UnActive = 3)

    void SwitchState(States state);
    States Current() const { return _current; }

    Ref<Box> _box;
    std::string _normalStyle = "plain";
    InspectorDictionary<States, std::string> _statesSprites; ///< styles that replace the default ones

    FIELDS(_box, _normalStyle, _statesSprites)

private:
    States _current = States::Normal;
};

/// Forwards the presses of a button while this component is enabled.
class ButtonWithAction : public Component, public virtual IOnClickHandler {
public:
    Event<>& onClick() override { return _onClick; }
    ::Button& Button() const { return *_btn; }

    FIELDS_OF(Component, _btn)

protected:
    void OnCreated() override;
    /// Forwards an event while this component is enabled.
    void PassOn(Event<>& from, const Event<>& to);

    Ref<::Button> _btn;

private:
    Event<> _onClick;
};

/// A badge that is a panel: shown and hidden by opening and closing that panel.
class PanelMarkerController : public Component, public virtual IMarkerController {
public:
    void SetStateMarker(bool state) override { _panel->SwitchTo(state); }
    FIELDS_OF(Component, _panel)

private:
    Ref<AbstractPanel> _panel;
};
class NewMarkerController : public PanelMarkerController {
public:
    FIELDS_OF(PanelMarkerController)
};

/// The usual button of a screen: it can be hidden, show a badge, and display a state.
class CustomButton : public ButtonWithAction, public virtual ICustomButton {
public:
    Ref<Transform> ArrowPlaceHolder; ///< where a tutorial's arrow points

    ButtonStateManager& StateManager() override { return _stateManager; }
    void SwitchTo(bool state) override { state ? Show() : Hide(); }
    void Show() override { _panel->Show(); }
    void Hide() override { _panel->Hide(); }
    Event<>& onShow() override { return _onShow; } ///< `onShow` and `onHide` fire only while the button is enabled
    Event<>& onHide() override { return _onHide; }
    bool IsShowed() const override { return _panel->IsShowed(); }
    void SetStateMarker(bool state) override { _marker->SwitchTo(state); }
    bool IsShowedMarker() const { return _marker->IsShowed(); }
    IMarkerController* NewMarker() const { return _newMarker.Get(); }

    FIELDS_OF(ButtonWithAction, ArrowPlaceHolder, _stateManager, _marker, _newMarker, _panel)

protected:
    void OnCreated() override;

private:
    ButtonStateManager _stateManager;
    Ref<AbstractPanel> _marker, _panel;
    Ref<NewMarkerController> _newMarker;
    Event<> _onShow, _onHide;
};

/// Two buttons in one place, one for each state.
class ItemButton : public Component {
public:
    /// Call once, from the owner.
    void Init(std::function<void()> onPressActive, std::function<void()> onPressInActive);
    void SetState(bool active);
    FIELDS_OF(Component, btnStateActive, btnStateInActive)

private:
    Ref<Button> btnStateActive, btnStateInActive;
};

/// An area that knows whether the player points at it: with the mouse, pressed or not, or with a finger that is down.
class TouchOverHandler : public Component {
public:
    /// Returns false while something covers the area.
    bool IsTouchOver() const;
    FIELDS_OF(Component)
};

/// Follows the first finger over the whole screen.
class TouchHandler : public Component {
public:
    Event<Vec2> onTouch, onUnTouch;
    Event<> onTapSceen;
    /// Passes the movement since the last frame, negated, in fractions of the screen's width and height. Ignores fingers that hold a
    /// widget.
    Event<Vec2> onDraging;

    Vec2 CurCursorPos;

    FIELDS_OF(Component, _minDistToDrag)

protected:
    void OnFrame() override;

private:
    float _minDistToDrag = 0.1f; // pixels
    bool _isDrag = false;
    int _finger = 0;
    Vec2 _prevPos;
};
