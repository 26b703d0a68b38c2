#pragma once

#include "engine/core/log.h"
#include "engine/ui/text_widget.h"

#include <functional>
#include <string>
#include <vector>

class HUDFPS;

/// Scrollable view of the log.
class Console : public Component {
public:
    void Toggle() { Object().SetActive(!Object().ActiveSelf()); }
    void AddText(const std::string& added) { text->SetText("\n" + text->GetText() + added); }
    void ClearText() { text->SetText(""); }

    FIELDS_OF(Component, text)

protected:
    void OnEnabled() override { Start(ShowNewest()); }

private:
    Routine ShowNewest();
    Ref<Text> text;
};

/// The developer panel. Its key and swipe work only after the player has tapped the toy car in the garage, or the car on the map, ten
/// times in this run: see `Game::IsAvailableGameCheats`.
class DebugFacade : public Component {
public:
    static DebugFacade& instance();
    static bool isDebug() { return instance().IsOpen(); }
    /// Sets what the button "CUSTOM" does.
    static void CustomAction(std::function<void()> action) { instance().customAction = std::move(action); }

    bool IsOpen() const { return _panel->ActiveSelf(); }
    void ShowFPS(bool show);
    void showFPSVoid() { ShowFPS(!_fps); }
    void ToggleConsole();
    void RunCustom() { customAction(); }

    FIELDS_OF(Component, editorKeys, _panel)
    METHODS_OF(Component, showFPSVoid, ToggleConsole, RunCustom)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    void Open();
    void Close();
    void Receive(const Log::Entry& entry);

    std::vector<std::string> editorKeys;
    std::function<void()> customAction = [] {};
    Ref<SceneObject> _panel;
    Ref<Console> console;
    Ref<HUDFPS> _fps;
    std::string s;      // the log, as the console shows it
    int counletter = 0; // length of the messages in `s`, without their prefixes
};
