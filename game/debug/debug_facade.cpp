#include "game/debug/debug_facade.h"

#include "engine/input/input.h"
#include "engine/ui/scroll.h"
#include "game/debug/hud_fps.h"
#include "game/debug/log_handler.h"
#include "game/debug/persistent_instance.h"
#include "game/debug/swipe_handler.h"
#include "game/shell/game.h"

#include <algorithm>

COMPONENT(Console)
COMPONENT(DebugFacade)

Routine Console::ShowNewest() {
    co_await NextFrame(); // the text's height is known by then
    if (auto* view = text->GetInParents<ScrollView>()) view->SetNormalizedPosition(0);
}

DebugFacade& DebugFacade::instance() { return PersistentInstance<DebugFacade>("debug/panel"); }

void DebugFacade::OnCreated() {
    auto* swipe = Get<SwipeHandler>();
    swipe->onShow.Add(*this, &DebugFacade::Open);
    swipe->onHide.Add(*this, &DebugFacade::Close);
}
void DebugFacade::OnFrame() {
    if (std::ranges::any_of(editorKeys, [](const std::string& key) { return Input::KeyDown(key); })) IsOpen() ? Close() : Open();
}

void DebugFacade::Open() {
    if (!Game::Instance().IsAvailableGameCheats()) return;
    _panel->SetActive(true);
    if (Get<LogHandler>()) return;
    auto& log = Object().Add<LogHandler>();
    for (auto* event : {&log.OnError, &log.OnWarning, &log.OnLog}) event->Add(*this, &DebugFacade::Receive);
}
void DebugFacade::Close() {
    _panel->SetActive(false);
    if (console && !console->Object().ActiveSelf()) console->Object().Destroy();
}

void DebugFacade::ShowFPS(bool show) {
    if (show == bool(_fps)) return;
    if (!show) {
        _fps->Object().Destroy();
    } else if (SceneObject* made = Templates::Make("debug/fps", &GetTransform())) {
        _fps = made->Get<HUDFPS>();
    }
}

void DebugFacade::ToggleConsole() {
    if (console) {
        console->Toggle();
    } else if (SceneObject* made = Templates::Make("debug/console", &GetTransform())) {
        console = made->Get<Console>();
    }
    if (!console) return;
    console->ClearText();
    console->AddText(s);
}

void DebugFacade::Receive(const Log::Entry& entry) {
    constexpr int MostLetters = 10000;
    static constexpr const char* Names[] = {"Log", "Warning", "Error"};
    counletter += int(entry.text.size());
    if (counletter > MostLetters) {
        counletter = 0;
        s.clear();
    }
    s += std::string("\n") + Names[int(entry.level)] + ": " + entry.text;
    if (!console) return;
    console->ClearText();
    console->AddText(s);
}
