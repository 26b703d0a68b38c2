#include "game/debug/modal_window.h"

#include "engine/core/log.h"
#include "engine/ui/text_widget.h"
#include "game/debug/persistent_instance.h"

#include <algorithm>

COMPONENT(ModalWindow)

ModalWindow& ModalWindow::instance() { return PersistentInstance<ModalWindow>("debug/dialogs"); }

void ModalWindow::OnCreated() {
    background->onClick.Add(*this, [this] { Show(activeWindow, false); });
    Scenes::onLoaded.Add(*this, [this](const Scene&, LoadMode mode) {
        if (mode != LoadMode::Single || activeWindow == None) return;
        queueWindows.clear();
        ForceShow(activeWindow, false);
    });
}

int ModalWindow::Show(const std::string& question, const std::vector<ButtonInfo>& buttons) {
    const int id = CreateDialogBox(question, buttons);
    Show(id, true);
    return id;
}

int ModalWindow::CreateDialogBox(const std::string& question, const std::vector<ButtonInfo>& buttons) {
    const int id = ++resID;
    SceneObject* dialog = Templates::Make("debug/dialog", &panel->GetTransform());
    dialogMap[id] = dialog;
    if (!dialog) return id;
    dialog->SetActive(false);
    dialog->Find("QuestionText")->Get<Text>()->SetText(question);
    for (const ButtonInfo& info : buttons) {
        SceneObject* made = Templates::Make("debug/button", &dialog->Find("ButtonPanel")->GetTransform());
        if (!made) break;
        made->SetName(info.Name);
        made->GetInChildren<Text>()->SetText(info.Name);
        made->Get<Button>()->onClick.Add(*this, [this, id, action = info.OnClickEvent] {
            action();
            Show(id, false);
        });
    }
    return id;
}

void ModalWindow::Show(int id, bool flag) {
    if (flag) {
        if (panel->ActiveSelf()) queueWindows.push_back(id);
        else ForceShow(id, true);
        return;
    }
    const bool isShown = activeWindow == id;
    if (isShown) ForceShow(id, false);
    if (const auto waiting = std::ranges::find(queueWindows, id); waiting != queueWindows.end()) queueWindows.erase(waiting);
    if (isShown) ShowNext();
}

void ModalWindow::ShowNext() {
    if (!queueWindows.empty()) Show(queueWindows.front(), true);
}

void ModalWindow::ForceShow(int id, bool flag) {
    activeWindow = flag ? id : None;
    panel->SetActive(flag);
    HideAllDialogs();
    const auto dialog = dialogMap.find(id);
    if (dialog != dialogMap.end() && dialog->second) dialog->second->SetActive(flag);
    else Log::Error("Can't find dialog with id: {}", id);
}

void ModalWindow::HideAllDialogs() {
    for (const auto& [id, dialog] : dialogMap)
        if (dialog) dialog->SetActive(false);
}

void ModalWindow::SetDialogLinesCount(int id, int count) {
    const auto dialog = dialogMap.find(id);
    if (dialog == dialogMap.end() || !dialog->second) return Log::Error("can't find dialog with id:{}", id);
    if (auto* grid = dialog->second->GetInChildren<Grid>()) grid->columns = std::clamp(count, 1, 9);
}
