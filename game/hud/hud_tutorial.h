#pragma once

#include "game/ui/panel.h"

#include <functional>

/// Highlights the buttons to press, each with a pulsing ring and a hand above it.
class HUD_TutorialButtonsPulseAnims : public Component {
public:
    struct ButtonPulseAnim {
        CLASS_ENUM(Type, Left, Right, Bomb, Turbo, Back)
        Ref<Animator> _animator;
        Type TypeBtn{};
        FIELDS(_animator, TypeBtn)
    };

    void DisableAllButtonsAnims();
    void EnableButtonAnimByType(ButtonPulseAnim::Type type);
    FIELDS_OF(Component, _buttonsPulseAnims)

protected:
    void OnCreated() override { DisableAllButtonsAnims(); }

private:
    std::vector<ButtonPulseAnim> _buttonsPulseAnims;
};

/// Shown after the first victory, at the end of the tutorial level: continue or play again. Only the first answer counts.
class Tutorial_StartLevel_HUD_Stage : public AnimPanel {
public:
    void Init(std::function<void()> onClickRestart, std::function<void()> onClickNext);
    void Show() override;
    FIELDS_OF(AnimPanel, _btnRestart, _btnNext)

protected:
    void OnCreated() override;

private:
    void Answer(const std::function<void()>& action);

    Ref<Button> _btnRestart, _btnNext;
    std::function<void()> _onClickRestart, _onClickNext;
};

/// Asks whether to skip the tutorial. Without an answer, the tutorial continues after some seconds.
class HUD_SkipTutorialPanel : public AnimPanel {
public:
    void Show() override;
    void Hide() override;
    void OnPressYes();
    void OnPressNo();
    /// Called when the panel has opened: starts the countdown.
    void AnimEvent_OnShowPanelChoise();

    std::function<void()> onPressYes, onPressNo;
    FIELDS_OF(AnimPanel, txtTimer, timeToAutoSeleceChoice)
    METHODS_OF(AnimPanel, OnPressYes, OnPressNo, AnimEvent_OnShowPanelChoise)

private:
    Routine CountDown();
    void ShowTime(float seconds);

    Ref<Text> txtTimer;
    float timeToAutoSeleceChoice = 10;
    RoutineHandle _countDown;
};

/// The HUD of the tutorial level: explains one button after another, then shows hints and questions while driving.
class HUD_Tutorial : public Component {
public:
    using Pad = HUD_TutorialButtonsPulseAnims::ButtonPulseAnim::Type;
    enum class Texts { BackUp, TapToUseBomb, TapToUseTurbo };
    enum class TypeAnim { Controlls, Bomb, Turbo, Disabled };

    /// Shows a hint in place of any other.
    void ShowText(Texts text);
    void HideTexts();
    /// Explains one step. `onEnd` is called once, when the step's button has been pressed.
    void Controlls_State(TypeAnim type, std::function<void()> onEnd);
    void Controlls_State_Skip();
    /// Completes the step when one of its buttons is released, or held for a while.
    void PressPad(bool press);
    // The steering buttons. Pressing both turn buttons together makes the car reverse.
    void LeftButton(bool press);
    void RightButton(bool press);
    void BackButton(bool press);
    bool HoldsLeft() const { return _holdsLeft; }
    bool HoldsRight() const { return _holdsRight; }
    /// Highlights the touch buttons for turning, or with `isBack` for reversing. Called in time with the lesson's demo.
    void ShowWayToSteer(bool isBack);
    void AskToSkip() { skipPanel->Show(); }

    Ref<Tutorial_StartLevel_HUD_Stage> tutorialStartLevel_HUD_Stage;
    Ref<HUD_SkipTutorialPanel> skipPanel;
    Ref<HUD_TutorialButtonsPulseAnims> buttonsPulseAnims;
    FIELDS_OF(Component, ControllsButs_Animator, tutorialStartLevel_HUD_Stage, skipPanel, buttonsPulseAnims, _goBackUp, _goTapToUseBomb,
              _goTapToUseTurbo)
    METHODS_OF(Component, PressPad, LeftButton, RightButton, BackButton, ShowWayToSteer, AskToSkip)

protected:
    void OnFrame() override;

private:
    void Steer(bool press);

    Ref<Animator> ControllsButs_Animator;
    Ref<SceneObject> _goBackUp, _goTapToUseBomb, _goTapToUseTurbo;
    std::function<void()> OnEnd;
    TypeAnim _step = TypeAnim::Disabled;
    bool _isPadPressed = false, _holdsLeft = false, _holdsRight = false;
    float _held = 0; // seconds for which a button has been held
};

/// Lets the player choose the controls, once per saved game.
class HUD_Tutorial_Controlls : public Component {
public:
    void ChengControlls(std::function<void(int)> onNewControlls);
    void ChengControll_ID(int id);
    void ChengControlls_Compleate() { Start(Hide(_newControllsID)); }
    void ChengControlls_Discard() { Start(Hide(_defaultControllsID)); }
    FIELDS_OF(Component, ChengControlls_Animator, ChengControlls_Panels)
    METHODS_OF(Component, ChengControll_ID, ChengControlls_Compleate, ChengControlls_Discard)

private:
    Routine Hide(int id);

    Ref<Animator> ChengControlls_Animator;
    std::vector<Ref<Animator>> ChengControlls_Panels; // indexed by the number saved for the controls
    std::function<void(int)> OnNewControlls;
    static constexpr int _defaultControllsID = 1;
    int _newControllsID = _defaultControllsID;
};
