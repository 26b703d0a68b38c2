#pragma once

#include "game/foundation/inspector_map.h"
#include "game/ui/localized_texts.h"
#include "game/ui/panel.h"

#include <string>
#include <vector>

/// A hand beside the widget to touch. Follows that widget, and is hidden without one.
class ArrowTutorial : public Component {
public:
    void PointAt(const Widget* target);
    const Widget* Place() const { return _target.Get(); }

    FIELDS_OF(Component, _hand)

protected:
    void OnLateFrame() override;

private:
    Ref<Widget> _hand;
    Ref<const Widget> _target;
};

/// The snail that guides the player, saying what to do in one short line at a time.
class GizmoTutorial : public Component {
public:
    CLASS_ENUM(Actions, None = -1, FromLeft, FromRight, Shift, Hide)
    struct Data {
        Ref<Transform> placeHolder; ///< where the snail moves; null: it stays
        Actions action = Actions::None;
        std::string text; ///< key of the text that the snail says
        FIELDS(placeHolder, action, text)
    };

    /// Makes the snail move and speak. Does nothing if `data` has neither an action nor a text.
    void Do(const Data& data);
    void Do(Actions action);
    /// Called by the animation when the snail is at the highest point of its hop.
    void AnimEventShift() { PrintText(_printingText); }
    /// The snail is visible and speaks only while this panel is shown.
    IPanel& Panel() const { return *_panel; }

    FIELDS_OF(Component, _animator, _txt, _speedPrintingText, _delayPrintingText, _panel)
    METHODS_OF(Component, AnimEventShift)

private:
    void PrintText(const std::string& text);
    Routine Print(std::string text);

    Ref<Animator> _animator;
    Ref<Text> _txt;
    float _speedPrintingText = 1; // characters per second
    float _delayPrintingText = 1; // seconds
    Ref<AbstractPanel> _panel;
    Actions _currentAction = Actions::None;
    std::string _printingText;
    RoutineHandle _printingTextCor;
};

/// Dims the whole screen, except for widgets that were raised above the backdrop. With `AllScreenWithCutOut`, the backdrop also has a
/// hole.
class ShadeTutorial : public Component {
public:
    CLASS_ENUM(Type, AllScreen, AllScreenWithCutOut)

    void ShowShade() { Show(Type::AllScreen); }
    void ShadeWitchCutOut() { Show(Type::AllScreenWithCutOut); }
    void HideShade();
    bool IsShowed() const;

    void AddObjectToExludeShade(Widget& widget);
    void RemoveObjectExludeShade(const Widget& widget);
    void RemoveAllObjectExludeShade();

    FIELDS_OF(Component, _types)

private:
    struct UIElement {
        Ref<Widget> widget;
        int lift; ///< the widget's `lift` before it was raised
    };
    static constexpr int Lift = 12; // raises widgets above the dimmed backdrop, but not above the tutorial's snail

    void Show(Type type);
    static void PutBack(const UIElement& element);

    InspectorDictionary<Type, Ref<AbstractPanel>> _types;
    std::vector<UIElement> _objectsExludeShade;
};

/// The button that skips a lesson. It has to be held for a while.
class ItemUISkipTutorial : public Component {
public:
    CLASS_ENUM(VisualActions, None = -1, ShowLeft, ShowRight, Hide)

    Event<> onSkip;
    void Do(VisualActions action);

    FIELDS_OF(Component, _timeHold, _imgHoldFill, _caption)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    void SetHeld(bool held);
    /// Says for a moment that the button has to be held.
    Routine Remind();

    float _timeHold = 1.5f; // seconds
    Ref<Bar> _imgHoldFill;
    Ref<Label> _caption;
    bool _isHold = false;
    float _currentTimeHold = 0;
    RoutineHandle _reminder;
};

/// The UI of tutorial lessons. It is drawn above all screens that the lessons explain.
class TutorialUI : public Component {
public:
    Ref<ShadeTutorial> Shade;
    Ref<::ItemUISkipTutorial> ItemUISkipTutorial;
    Ref<GizmoTutorial> Gizmo;
    Ref<ArrowTutorial> Arrow;

    FIELDS_OF(Component, Shade, ItemUISkipTutorial, Gizmo, Arrow)

protected:
    void OnFrame() override;
};
