#include "game/arena/player_loot_ui.h"

#include "engine/core/log.h"

COMPONENT(LootRewardText)
COMPONENT(PlayerLootUI)

void PlayerLootUI::Init() {
    for (size_t i = 0; i < _btnTakes.size(); ++i)
        _btnTakes[i]._btn->onClick.Add(*this, [this, i] {
            Log::Info("OnClickTake {}", i);
            onClickTake(int(i));
        });
}

Routine PlayerLootUI::ShowButtons() {
    _animChose->SetBool(AnimatorParams::IsOn, true);
    for (const TakeButton& button : _btnTakes) {
        co_await RealSeconds(0.25f);
        button._pnl->Show();
    }
}
void PlayerLootUI::HideTakesButtons() {
    StopRoutines();
    _animChose->SetBool(AnimatorParams::IsOn, false);
    for (const TakeButton& button : _btnTakes) button._pnl->Hide();
}
