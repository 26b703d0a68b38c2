#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/controls.h"
#include "game/services/game_cloud_save_wrapper.h"

#include <functional>

/// Shows the game on this device next to the platform's copy. The player chooses one of them and has to confirm it.
class Map_UI_Settings_SaveInCloud : public Component {
public:
    /// Lists what a saved game contains. The window shows two of these lists, to compare the game on this device with the platform's
    /// copy.
    class Prog : public Component {
    public:
        void Show(const GameCloudSaveWrapper::CloudProgress& progress);

    private:
        Ref<Text> txtCountStar, txtCountRuby, txtCountBattery, txtCountAlloy, txtCountChems, txtCountElectrons, txtCountCars;
        FIELDS_OF(Component, txtCountStar, txtCountRuby, txtCountBattery, txtCountAlloy, txtCountChems, txtCountElectrons, txtCountCars)
    };

    /// With `mayLeave` the player can close the window without a choice.
    void ShowWindow(const GameCloudSaveWrapper::CloudProgress& plogress, DateTime timeChange, bool mayLeave);
    void Hide();

    Event<> onPressRestoreFromCloud, onPressUseLocalProgres;

    FIELDS_OF(Component, objPaneConfirmCurrentProgress, objLoader, animPane, animPaneConfirm, animPaneConfirmCurrentProgress, txtDate, progressDevice,
              progressCloud, btnContinue, btnRecoverSave, btnYesCurrentProgress, btnLeave)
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
    Ref<SceneObject> objPaneConfirmCurrentProgress, objLoader, btnContinue, btnRecoverSave, btnYesCurrentProgress, btnLeave;
    Ref<Animator> animPane, animPaneConfirm, animPaneConfirmCurrentProgress;
    Ref<Text> txtDate;
    Ref<Prog> progressDevice, progressCloud;
};
