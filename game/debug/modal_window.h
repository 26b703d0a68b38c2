#pragma once

#include "engine/ui/controls.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

struct ButtonInfo {
    std::string Name;
    std::function<void()> OnClickEvent; ///< the dialog is hidden afterwards
};

/// Dialogs for developers: a question over a grid of buttons. One is shown at a time, others wait. A press beside it hides it,
/// and so does a new scene; it stays there to be shown again.
class ModalWindow : public Component {
public:
    static ModalWindow& instance();

    /// Makes a dialog and shows it. Returns its id.
    int Show(const std::string& question, const std::vector<ButtonInfo>& buttons);
    /// One that is hidden so far.
    int CreateDialogBox(const std::string& question, const std::vector<ButtonInfo>& buttons);
    /// Shows it as soon as no other is shown, or hides it and shows the next.
    void Show(int id, bool flag);
    /// At once, whoever waits.
    void ForceShow(int id, bool flag);
    bool HasWindow(int id) const { return dialogMap.contains(id); }
    /// How many columns its buttons have, 1 to 9.
    void SetDialogLinesCount(int id, int count);

    FIELDS_OF(Component, panel, background)

protected:
    void OnCreated() override;

private:
    static constexpr int None = -1;

    void ShowNext();
    void HideAllDialogs();

    Ref<SceneObject> panel; ///< holds all dialogs; on while one is shown
    Ref<Button> background;
    std::map<int, Ref<SceneObject>> dialogMap;
    std::vector<int> queueWindows; // the one that is shown may be among them
    int resID = 0, activeWindow = None;
};
