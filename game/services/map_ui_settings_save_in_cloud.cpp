#include "game/services/map_ui_settings_save_in_cloud.h"

#include "engine/core/text.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/game_states.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/shell/game.h"
#include "game/ui/localized_texts.h"
#include "game/ui/panel.h"

COMPONENT(Map_UI_Settings_SaveInCloud)

namespace {
constexpr float TimeToAppear = 0.5f, TimeToRestart = 1; // real seconds

using Prog = Map_UI_Settings_SaveInCloud::Prog;
}
COMPONENT(Prog)

void Map_UI_Settings_SaveInCloud::Prog::Show(const GameCloudSaveWrapper::CloudProgress& progress) {
    const Progress::Game none;
    const Progress::Game& game = progress.game ? *progress.game : none;
    const auto show = [](const Ref<Text>& text, int count) { text->SetText(Format("×{}", count)); };
    show(txtCountStar, progress.levels ? Progress::Game::AllStarsFunc(*progress.levels) : 0);
    show(txtCountCars, progress.cars ? int(progress.cars->GetIdsBuyedCar().size()) : 0);
    show(txtCountRuby, game.Currency);
    show(txtCountAlloy, game.Alloy);
    show(txtCountChems, game.Chems);
    show(txtCountElectrons, game.Electronics);
    show(txtCountBattery, game.Energycell);
}

void Map_UI_Settings_SaveInCloud::ShowWindow(const GameCloudSaveWrapper::CloudProgress& plogress, DateTime timeChange, bool mayLeave) {
    btnLeave->SetActive(mayLeave);
    // Unless the player came here to save, they have started over or lost something, and probably want their old game back. So the
    // highlighted buttons restore it; a highlighted "Back" would lead them in circles. If there are stars on this device, too, Return
    // doesn't confirm the choice.
    btnRecoverSave->Get<Box>()->style = mayLeave ? "plain" : "take";
    btnYes->Get<Box>()->style = mayLeave ? "leave" : Progress::game().AllStars() > 0 ? "free" : "take";
    for (const auto& back : {btnNo, btnNoCurrentProgress}) back->Get<Box>()->style = mayLeave ? "act" : "plain";
    for (const auto& own : {btnContinue, objPaneConfirmCurrentProgress, btnYesCurrentProgress})
        own->GetInChildren<Label>()->SetKey(mayLeave ? "SAVE THIS GAME" : "KEEP THIS GAME");
    objLoader->SetActive(false);
    Progress::settings().ShowCloudWindow = true;
    txtDate->SetText(StringTable::ShortDate(timeChange.ToLocal()));
    progressDevice->Show(GameCloudSaveWrapper::CloudProgress(true));
    progressCloud->Show(plogress);
    ShowDelayed(animPane);
}

void Map_UI_Settings_SaveInCloud::Hide() {
    _delayedShow.Stop();
    for (const auto& each : {animPane, animPaneConfirm, animPaneConfirmCurrentProgress}) each->SetBool(AnimatorParams::IsOn, false);
}

void Map_UI_Settings_SaveInCloud::ClickRecoverSave() { ShowDelayed(animPaneConfirm); }
void Map_UI_Settings_SaveInCloud::ClickNo() { animPaneConfirm->SetBool(AnimatorParams::IsOn, false); }
void Map_UI_Settings_SaveInCloud::ClickYes() {
    if (_restart.IsRunning() || !GameCloudSaveWrapper::Instance().IsLoaded()) return; // the player may have chosen the local game in the meantime
    // Start-up has to run again with the restored game.
    _restart = Start(Delayer(TimeToRestart, [] { Game::LoadSceneAtOnce(Game::Scenes::Splash); }));
    onPressRestoreFromCloud();
    GameCloudSaveWrapper::Instance().CloudProgressData().ReplaceLocalSave();
}

void Map_UI_Settings_SaveInCloud::ClickCurrentSave() { ShowDelayed(animPaneConfirmCurrentProgress); }
void Map_UI_Settings_SaveInCloud::ClickNoCurrentProgress() { animPaneConfirmCurrentProgress->SetBool(AnimatorParams::IsOn, false); }
void Map_UI_Settings_SaveInCloud::ClickContinue() {
    onPressUseLocalProgres();
    Hide();
    GameCloudSaveWrapper::Instance().OverwriteCloudSave();
}

Routine Map_UI_Settings_SaveInCloud::Delayer(float time, std::function<void()> action) {
    co_await RealSeconds(time);
    action();
}

void Map_UI_Settings_SaveInCloud::ShowDelayed(Ref<Animator> animator) {
    _delayedShow.Stop(); // only the last press takes effect
    _delayedShow = Start(Delayer(TimeToAppear, [animator] { animator->SetBool(AnimatorParams::IsOn, true); }));
}
