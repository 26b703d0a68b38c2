#include "game/map/daily_bonus.h"

#include "engine/ui/text_widget.h"
#include "game/contracts/top_bar.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/services/network_manager.h"
#include "game/shell/game.h"

COMPONENT(UI_ItemDailyBonus)
COMPONENT(UI_DailyBonus)

void UI_ItemDailyBonus::Init(int dayNumber, std::function<void(int, UI_ItemDailyBonus&)> onPress, bool active) {
    _dayNumber = dayNumber;
    _onPress = std::move(onPress);
    const auto reward = Rewards::From(DailyBonusConfig::Instance().GetBonusByDayNumber(dayNumber));
    ShowReward(reward, reward.count >= 2 ? std::to_string(reward.count) : "");
    TxtDayNumber->SetText(Localizator::ByKey("DAY *", std::to_string(dayNumber)));
    using enum GiftTile::State;
    SetState(DailyCalendar::NextDay() > dayNumber ? Taken : active ? Open : Closed);
}

void UI_ItemDailyBonus::Press() {
    if (_onPress) _onPress(_dayNumber, *this);
}

void UI_DailyBonus::Show() {
    if (IsShowed()) return;
    NetworkManager::Instance().CheckInternetReachabilityFunc([this] { MapScreen::Show(); }, [] { TopBar()->ShowNoInternet(); });
}

void UI_DailyBonus::Fill() {
    DailyCalendar::CheckDailyBonus();
    const int days = int(DailyBonusConfig::Instance().DailyBonusesList.size());
    int day = 0;
    for (auto* item : Object().GetAllInChildren<UI_ItemDailyBonus>()) {
        item->Object().SetActive(++day <= days);
        if (day > days) continue;
        const bool isOpen = DailyCalendar::IsCurrentDayCanGet() && DailyCalendar::NextDay() == day;
        item->Init(
            day, [this](int number, UI_ItemDailyBonus& pressed) { OnPress_Day(number, pressed); }, isOpen);
    }
}

void UI_DailyBonus::OnPress_Day(int day, UI_ItemDailyBonus& item) {
    if (!IsShowed() || day != DailyCalendar::NextDay()) return;
    const auto row = DailyCalendar::TakeDailyBonus_Successfully();
    if (!row) return;
    Fill();
    const Reward reward = Rewards::From(*row);
    using Box = Reward::BoxType;
    const Box from = reward.type == Reward::Type::Equipment || reward.type == Reward::Type::Card_UPG_Car ? Box::Cards : Box::Resources;
    ShowTaken({&reward, 1}, from, item);
    if (ReInitTutorial && Game::CurrentState() != Game::GameState::Unboxing) ReInitTutorial();
}

void UI_DailyBonus::Tick() {
    Fill();
    const TimeSpan left = DailyCalendar::WhenCanCollect() - Game::timeNow();
    TimeLeftGO->SetActive(!IsTimeUp(left));
    txtTimeLeft->SetText(GetStrTimeLeft(left));
}
