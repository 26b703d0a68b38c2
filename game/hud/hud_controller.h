#pragma once

#include "game/hud/hud_key_cap.h"
#include "game/hud/hud_tutorial.h"
#include "game/hud/hud_widgets.h"
#include "game/ui/letterbox.h"

/// The HUD while driving: the chosen controls, missions, time, notices.
class HUD_Controller : public Component, public virtual IControlsOwner {
public:
    void Init(Car_Player& player, std::function<void()> onPause);
    /// Activates the set of buttons chosen in the settings.
    void ReInitControlls(Car_Player& player);
    void Show() { _panel->SetActive(true); }
    void Hide() { _panel->SetActive(false); }
    void ChengTurbo(float current);
    void ChengBombCounter(int count);
    void PausePress();
    void DisableJoysticControll();
    void SetTutorialCinematicLines(bool activeState, std::function<void()> onSkip, const std::string& strNameCinema);
    void KeepTouchButtons(bool keep) { _keys->KeepTouchButtons(keep); }
    /// Adds what only the tutorial level shows.
    void InitTutorial();

    Event<AbstractHUDController*>& onChengedControlls() override { return _onChengedControlls; }
    AbstractHUDController* GetCurrentControls() const override { return _current.Get(); }
    HUD_Controlls* CurrentControlls() const { return _current.Get(); }

    Ref<HUD_Missions> Missions;
    Ref<HUD_Shauts> Shauts;
    Ref<HUD_PickingBoosters> PickingBoosters;
    Ref<HUD_ProgressBarForLevels> ProgressBarForLevels;
    Ref<HUD_Tutorial_Controlls> TutorialControlls;
    Ref<HUD_Tutorial> Tutorial_Controller; ///< null in other levels

    FIELDS_OF(Component, _panel, Controlls, ControllsQVX3, ControllsJoystick, Joistick, Missions, Shauts, PickingBoosters, ProgressBarForLevels,
              CinematicLines, TutorialControlls, _keys, _pointing)
    METHODS_OF(Component, PausePress)

private:
    Ref<SceneObject> _panel;
    Ref<HUD_Controlls> Controlls, ControllsQVX3, ControllsJoystick, _current;
    Ref<HUD_Joistick> Joistick;
    Ref<HUD_Keys> _keys;
    Ref<HUD_Pointing> _pointing;
    Ref<Letterbox> CinematicLines;
    std::function<void()> _onPause;
    Event<AbstractHUDController*> _onChengedControlls;
};
