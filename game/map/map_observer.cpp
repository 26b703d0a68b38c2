#include "game/map/map_observer.h"

#include "game/shell/game.h"

void MapObserver::Init() {
    BaseSceneObserver::Init();
    OnStateMap();
    if (RoadOffer()) {
        RoadOffer()->onShow().Add(*this, [this] { _ui.BottomFunctionalUI().Hide(); });
        RoadOffer()->onHide().Add(*this, [this] {
            if (Game::CurrentState() == Game::GameState::Briffing) _ui.BottomFunctionalUI().Show();
        });
    }
    if (_ui.Cinema) _ui.Cinema->onShow().Add(*this, [this] { OnStateCinema(); });
}

void MapObserver::HideOwn(bool briefing, bool noBombs) {
    if (briefing) HidePanel(_ui.Brieffing.Get());
    _ui.BottomFunctionalUI().Hide();
    HidePanel(static_cast<IPanel*>(MapOffers().Get()));
    if (noBombs) HidePanel(_ui.pnlNoBombsEquiped.Get());
}

void MapObserver::OnStateMap() {
    HidePanel(_ui.pnlNoBombsEquiped.Get());
    _ui.BottomFunctionalUI().Show();
    if (MapOffers()) MapOffers()->TryShow();
    auto* bar = _ui.TopPanelUI();
    if (!bar) return;
    bar->Show(false);
    bar->panelPremShopWithResources().Show();
    bar->panelBoxesReminders().Show();
}

void MapObserver::OnShowPremiumShop() {
    HidePanel(_ui.Cinema.Get());
    HideOwn(true, false);
    BaseSceneObserver::OnShowPremiumShop();
}
void MapObserver::OnStateCredits() {
    HideOwn(false);
    BaseSceneObserver::OnStateCredits();
}
void MapObserver::OnStateCinema() {
    HideOwn();
    HideReminders();
}
void MapObserver::OnShowUnboxing() {
    HidePanel(_ui.Cinema.Get());
    HideOwn();
    BaseSceneObserver::OnShowUnboxing();
}
void MapObserver::OnShowCinematic() {
    HidePanel(_ui.Cinema.Get());
    HideOwn();
    if (auto* bar = _ui.TopPanelUI()) bar->Hide();
}
void MapObserver::OnStateDailyBonus() {
    HideOwn();
    BaseSceneObserver::OnStateDailyBonus();
}
void MapObserver::OnStateWeeklyMissions() {
    HideOwn();
    BaseSceneObserver::OnStateWeeklyMissions();
}
void MapObserver::OnStateSettings() {
    HideOwn();
    BaseSceneObserver::OnStateSettings();
}
