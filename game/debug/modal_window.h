#pragma once

#include "engine/ui/controls.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

struct ButtonInfo {
    std::string Name;
    std::function<void()> OnClickEvent; ///< the dialog is hidden afterward
};

/// Dialogs for developers: a question above a grid of buttons. Only one dialog is shown at a time; the others wait. Loading a scene or
/// pressing outside the dialog hides it, but it can be shown again.
class ModalWindow : public Component {
public:
    static ModalWindow& instance();

    /// Creates a dialog and shows it. Returns its id.
    int Show(const std::string& question, const std::vector<ButtonInfo>& buttons);
    /// Creates a dialog without showing it. Returns its id.
    int CreateDialogBox(const std::string& question, const std::vector<ButtonInfo>& buttons);
    /// True shows the dialog as soon as no other is open; false hides it and shows the next.
    void Show(int id, bool flag);
    /// Shows or hides the dialog immediately, even if others are waiting.
    void ForceShow(int id, bool flag);
    bool HasWindow(int id) const { return dialogMap.contains(id); }
    /// Sets the number of columns for the buttons, 1 to 9.
    void SetDialogLinesCount(int id, int count);

    FIELDS_OF(Component, panel, background)

protected:
    void OnCreated() override;

private:
    static constexpr int None = -1;

    void ShowNext();
    void HideAllDialogs();

    Ref<SceneObject> panel; ///< contains all dialogs; active while one is shown
    Ref<Button> background;
    std::map<int, Ref<SceneObject>> dialogMap;
    std::vector<int> queueWindows; // may include the dialog that is shown
    int resID = 0, activeWindow = None;
};
