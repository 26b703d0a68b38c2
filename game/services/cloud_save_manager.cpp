#include "game/services/cloud_save_manager.h"

#include "engine/core/log.h"
#include "engine/ui/widget.h"
#include "game/services/game_center.h"
#include "game/services/map_ui_settings_save_in_cloud.h"

namespace {
Ref<Map_UI_Settings_SaveInCloud> thePanel;
}

bool CloudSaveManager::IsInited() { return bool(thePanel); }

bool CloudSaveManager::IsAwaited() { return !GameCloudSaveWrapper::Instance().HasLooked() && GameCenter::IsSignInLikely(); }

bool CloudSaveManager::TryInit() {
    if (IsInited()) return false;
    SceneObject* made = Templates::Make("UI_CloudGameSave");
    thePanel = made ? made->GetInChildren<Map_UI_Settings_SaveInCloud>() : nullptr;
    if (!thePanel) return false;
    UnConnect();
    thePanel->onPressRestoreFromCloud.AddForever([] { onClickRestore(); });
    thePanel->onPressUseLocalProgres.AddForever([] { onClickUseLocalProgres(); });
    return true;
}

bool CloudSaveManager::TryLoad() {
    try {
        TryInit();
        if (SceneObject* around = thePanel->Comparison().Parent()) around->SetActive(true);
        return GameCloudSaveWrapper::Instance().TryLoadGameSaves({}, nullptr);
    } catch (const std::exception& error) {
        Log::Error("StateCloudSave {}", error.what());
        return false;
    }
}

bool CloudSaveManager::TryShowCloudSave(bool mayLeave) {
    const auto& wrapper = GameCloudSaveWrapper::Instance();
    if (!thePanel || !wrapper.IsLoaded()) return false;
    thePanel->ShowWindow(wrapper.CloudProgressData(), wrapper.TimeChange(), mayLeave);
    return true;
}

void CloudSaveManager::ConnectTo(Transform& transform) {
    if (!thePanel) return;
    Transform& panel = thePanel->GetTransform();
    panel.SetParent(&transform, false);
    panel.SetLocalPosition({});
    panel.SetLocalRotation({});
    panel.SetLocalScale({1.3f, 1.3f, 1});
    if (auto* widget = thePanel->Get<Widget>()) widget->size = {};
}

void CloudSaveManager::UnConnect() {
    if (!thePanel) return;
    thePanel->GetTransform().SetParent(nullptr, false);
    Scenes::Keep(thePanel->Object());
    TryHide();
}

void CloudSaveManager::TryHide() {
    if (thePanel) thePanel->Hide();
}
