#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/controls.h"
#include "game/services/game_cloud_save_wrapper.h"

#include <functional>

/// Shows the saved game on this device next to the cloud save, the copy in the player's account. The player chooses one of them and
/// has to confirm the choice.
class Map_UI_Settings_SaveInCloud : public Component {
public:
    /// Lists what a saved game contains. The window shows two of these lists, one for the game on this device and one for the cloud
    /// save.
    class Prog : public Component {
    public:
        void Show(const GameCloudSaveWrapper::CloudProgress& progress);

    private:
        Ref<Text> txtCountStar, txtCountRuby, txtCountBattery, txtCountAlloy, txtCountChems, txtCountElectrons, txtCountCars;
        FIELDS_OF(Component, txtCountStar, txtCountRuby, txtCountBattery, txtCountAlloy, txtCountChems, txtCountElectrons, txtCountCars)
    };

    /// If `mayLeave` is set, the player can close the window without choosing a saved game.
    void ShowWindow(const GameCloudSaveWrapper::CloudProgress& plogress, DateTime timeChange, bool mayLeave);
    void Hide();

    Event<> onPressRestoreFromCloud, onPressUseLocalProgres;

    FIELDS_OF(Component, objPaneConfirmCurrentProgress, objLoader, animPane, animPaneConfirm, animPaneConfirmCurrentProgress, txtDate, progressDevice,
              progressCloud, btnContinue, btnRecoverSave, btnYes, btnNo, btnYesCurrentProgress, btnNoCurrentProgress, btnLeave)
    METHODS_OF(Component, Hide, ClickRecoverSave, ClickCurrentSave, ClickYes, ClickNo, ClickContinue, ClickNoCurrentProgress)

private:
    void ClickRecoverSave();
    void ClickCurrentSave();
    void ClickYes();
    void ClickNo();
    void ClickContinue();
    void ClickNoCurrentProgress();

    static Routine Delayer(float time, std::function<void()> action);
    void ShowDelayed(Ref<Animator> animator);

    RoutineHandle _restart, _delayedShow;
    Ref<SceneObject> objPaneConfirmCurrentProgress, objLoader, btnContinue, btnRecoverSave, btnYes, btnNo, btnYesCurrentProgress,
        btnNoCurrentProgress, btnLeave;
    Ref<Animator> animPane, animPaneConfirm, animPaneConfirmCurrentProgress;
    Ref<Text> txtDate;
    Ref<Prog> progressDevice, progressCloud;
};
