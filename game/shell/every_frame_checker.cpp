#include "game/shell/every_frame_checker.h"

#include "engine/app/app.h"
#include "game/data/progress/boxes.h"

COMPONENT(EveryFrameChecker)
COMPONENT(OnApplicationQuitChecker)
COMPONENT(ExitSceneScr)

void EveryFrameChecker::OnFrame() {
    if (_isRunned) onUpdate();
}
void EveryFrameChecker::OnStep() {
    if (!_isRunned) return;
    const auto& slots = Progress::slotsBoxUnlockingManager().slots;
    for (size_t i = 0; i < slots.size(); ++i) { // who hears of it may change the list
        const auto slot = slots[i];
        slot->CheckUnlocking(false);
    }
    onFixedUpdate();
}

void OnApplicationQuitChecker::Tell() {
    if (!std::exchange(_isQuited, true)) _onQuit();
}

void ExitSceneScr::OnFirstFrame() { Start(Leave()); }
Routine ExitSceneScr::Leave() {
    co_await RealSeconds(0.5f);
    App::Quit();
}
