#include "game/map/map_screen.h"

#include "game/data/progress/game_section.h"

INTERFACE(MapScreen)

void MapScreen::Show() {
    if (IsShowed()) return;
    _rest.Stop();
    _restingPart->SetActive(true);
    ScreenPanel::Show();
    Fill();
    _clock.Stop();
    _clock = Start(Run());
}

void MapScreen::Hide() {
    if (!IsShowed()) return;
    ScreenPanel::Hide();
    _clock.Stop();
    _rest = Start(Rest());
}

void MapScreen::ShowTaken(std::span<const Reward> rewards, Reward::BoxType from, GiftTile& tile) {
    if (PresentRewards(rewards, from, [this] { Reopen(); })) return;
    tile.Pop();
    if (!UI_MoveElement) return;
    UI_MoveElement->Init(SerializedEnum::GenerateBy(rewards.back().box), finishMove->Center(), tile.Picture().Center());
    UI_MoveElement->StartMove();
}

Routine MapScreen::Run() {
    for (bool isVip = Progress::game().VIP_Active;;) {
        Tick();
        co_await RealSeconds(1);
        if (isVip == Progress::game().VIP_Active) continue;
        isVip = !isVip;
        Fill(); // VIP players get buttons without ads
    }
}

Routine MapScreen::Rest() {
    co_await RealSeconds(0.4f); // until the screen has faded out
    _restingPart->SetActive(false);
}
