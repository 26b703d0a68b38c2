#include "game/services/cloud_save_manager.h"

#include "game/services/game_center.h"
#include "game/services/map_ui_settings_save_in_cloud.h"

namespace {
Ref<Map_UI_Settings_SaveInCloud> thePanel;
}

bool CloudSaveManager::IsInited() { return bool(thePanel); }

bool CloudSaveManager::IsAwaited() { return !GameCloudSaveWrapper::Instance().HasLooked() && GameCenter::IsSignInLikely(); }

bool CloudSaveManager::TryInit() {
    if (IsInited()) return false;
    thePanel = Templates::Make("UI_CloudGameSave")->Get<Map_UI_Settings_SaveInCloud>();
    UnConnect();
    thePanel->onPressRestoreFromCloud.AddForever([] { onClickRestore(); });
    thePanel->onPressUseLocalProgres.AddForever([] { onClickUseLocalProgres(); });
    return true;
}

bool CloudSaveManager::TryLoad() {
    TryInit();
    return GameCloudSaveWrapper::Instance().TryLoadGameSaves({}, nullptr);
}

bool CloudSaveManager::TryShowCloudSave(bool mayLeave) {
    const auto& wrapper = GameCloudSaveWrapper::Instance();
    if (!thePanel || !wrapper.IsLoaded()) return false;
    thePanel->ShowWindow(wrapper.CloudProgressData(), wrapper.TimeChange(), mayLeave);
    return true;
}

void CloudSaveManager::ConnectTo(Transform& transform) {
    if (thePanel) thePanel->GetTransform().SetParent(&transform, false);
}

void CloudSaveManager::UnConnect() {
    if (!thePanel) return;
    thePanel->GetTransform().SetParent(nullptr, false);
    Scenes::MakePersistent(thePanel->Object());
    TryHide();
}

void CloudSaveManager::TryHide() {
    if (thePanel) thePanel->Hide();
}
