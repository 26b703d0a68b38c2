#pragma once

#include "game/foundation/inspector_map.h"
#include "game/ui/localized_texts.h"
#include "game/ui/panel.h"

#include <string>
#include <vector>

/// A hand beside what the player has to touch. It follows that wherever it goes, and is away without it.
class ArrowTutorial : public Component {
public:
    void PointAt(const Widget* place);
    const Widget* Place() const { return _place.Get(); }

    FIELDS_OF(Component, _hand)

protected:
    void OnLateFrame() override;

private:
    Ref<Widget> _hand;
    Ref<const Widget> _place;
};

/// The snail that tows: it leads the player and says what to do, one short line at a time.
class GizmoTutorial : public Component {
public:
    CLASS_ENUM(Actions, None = -1, FromLeft, FromRight, Shift, Hide)
    struct Data {
        Ref<Transform> placeHolder; ///< where it goes, if it moves
        Actions action = Actions::None;
        std::string text; ///< key of its line
        FIELDS(placeHolder, action, text)
    };

    /// Without an action and words it stays as it is.
    void Do(const Data& data);
    void Do(Actions action);
    /// The hop is at its top.
    void AnimEventShift() { PrintText(_printingText); }
    /// It shows itself and speaks only while this is shown.
    IPanel& Panel() const { return *_panel; }

    FIELDS_OF(Component, _animator, _txt, _speedPrintingText, _delayPrintingText, _panel)
    METHODS_OF(Component, AnimEventShift)

private:
    void PrintText(const std::string& text);
    Routine Print(std::string text);

    Ref<Animator> _animator;
    Ref<Text> _txt;
    float _speedPrintingText = 1; // letters a second
    float _delayPrintingText = 1; // seconds
    Ref<AbstractPanel> _panel;
    Actions _currentAction = Actions::None;
    std::string _printingText;
    RoutineHandle _printingTextCor;
};

/// Covers the whole screen, but for what was lifted above it or lies in its hole.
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
        int lift; ///< as it was
    };
    static constexpr int Lift = 12; // above the shade's canvas, and below the guide

    void Show(Type type);
    static void PutBack(const UIElement& element);

    InspectorDictionary<Type, Ref<AbstractPanel>> _types;
    std::vector<UIElement> _objectsExludeShade;
};

/// Has to be held for a while.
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

    float _timeHold = 1.5f; // seconds
    Ref<Bar> _imgHoldFill;
    Ref<Label> _caption;
    bool _isHold = false;
    float _currentTimeHold = 0;
};

/// What a lesson shows on the screen, above everything that it teaches.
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
