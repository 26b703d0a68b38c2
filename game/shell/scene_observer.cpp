#include "game/shell/scene_observer.h"

void BaseSceneObserver::Init() {
    const auto follow = [this](auto* panel, void (BaseSceneObserver::*handler)()) {
        if (panel) panel->onShow().Add(*this, [this, handler] { (this->*handler)(); });
    };
    follow(Shop().Get(), &BaseSceneObserver::OnShowPremiumShop);
    follow(baseUI.Settings(), &BaseSceneObserver::OnStateSettings);
    follow(baseUI.Credits(), &BaseSceneObserver::OnStateCredits);
    follow(baseUI.DailyBonus(), &BaseSceneObserver::OnStateDailyBonus);
    follow(baseUI.WeeklyMissions(), &BaseSceneObserver::OnStateWeeklyMissions);
    if (auto* unboxing = RewardUnboxing().Get()) unboxing->OnShowUnboxing().Add(*this, [this] { OnShowUnboxing(); });
}

void BaseSceneObserver::OnShowPremiumShop() {
    HidePanel(baseUI.WeeklyMissions());
    HidePanel(baseUI.DailyBonus());
    HideReminders();
    if (auto* bar = baseUI.TopPanelUI()) bar->panelPremShopWithResources().Show();
}
void BaseSceneObserver::OnStateCredits() {
    HidePanel(baseUI.Settings());
    HideReminders();
    HideShopButton();
}
void BaseSceneObserver::OnShowUnboxing() {
    if (auto* bar = baseUI.TopPanelUI()) bar->panelTopLeft().Hide();
    HideShopButton();
    HidePanel(baseUI.WeeklyMissions());
    HidePanel(Shop().Get());
    HidePanel(baseUI.DailyBonus());
    if (auto* bar = baseUI.TopPanelUI()) bar->Hide();
}
void BaseSceneObserver::OnStateDailyBonus() {
    HidePanel(baseUI.WeeklyMissions());
    HideReminders();
}
void BaseSceneObserver::OnStateWeeklyMissions() {
    HidePanel(baseUI.DailyBonus());
    HideReminders();
}
void BaseSceneObserver::OnStateSettings() {
    HideReminders();
    HideShopButton();
}

void ArenaLobby_Observer::Init() {
    BaseSceneObserver::Init();
    _onStateLobby.Add(*this, [this] { OnStateLobby(); });
}
void ArenaLobby_Observer::OnStateLobby() {
    if (auto* bar = baseUI.TopPanelUI()) bar->Show(false);
    HideReminders();
    HideShopButton();
}
