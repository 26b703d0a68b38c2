#include "game/shell/every_frame_checker.h"

#include "engine/app/app.h"
#include "engine/sound/sound.h"
#include "game/contracts/fight.h"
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
    for (size_t i = 0; i < slots.size(); ++i) { // by index: listeners may change the list
        const auto slot = slots[i];
        const bool wasReady = slot->isUnlockedBox;
        slot->CheckUnlocking(false);
        if (slot->isUnlockedBox && !wasReady && !Fight::IsGamePlay()) Sound::PlayOnce("event:/UI/box_ready");
    }
    onFixedUpdate();
}

void OnApplicationQuitChecker::NotifyOnce() {
    if (!std::exchange(_isQuited, true)) _onQuit();
}

void ExitSceneScr::OnFirstFrame() { Start(Leave()); }
Routine ExitSceneScr::Leave() {
    co_await RealSeconds(0.5f);
    App::Quit();
}
