#pragma once

#include "engine/core/event.h"
#include "game/contracts/game_states.h"
#include "game/contracts/panels.h"
#include "game/contracts/purchases.h"
#include "game/contracts/rewards.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

// Those who may be absent. Each is reached through one function that returns a reference: it tests false until the owner
// has put itself there (`TopBar() = this`), and again when the owner is gone. The caller then skips the step and goes on as
// if the owner had finished.

/// The resources bar above map, garage, launch pad and lobby.
class ITopBar : public virtual IReadOnlyPanel {
public:
    virtual void ExitPress() = 0; ///< the back action of the current state
    /// Lays itself out for the present state; `delayAnim` lets changed counters wait a second before they move.
    virtual void Show(bool delayAnim) = 0;
    virtual void Hide() = 0;
    virtual void ReInit(bool delayAnim) = 0;
    virtual void ReInitResources(bool delayAnim) = 0;
    virtual void CheckVIP() = 0;
    virtual void HideKeys() = 0;
    /// In its right corner, for the button that skips a lesson.
    virtual void MakeRoom(bool isNeeded) = 0;
    /// Says that there is no connection, until there is one.
    virtual void ShowNoInternet() = 0;
    virtual IPanel& panelBoxesReminders() = 0;
    virtual IPanel& panelPremShopWithResources() = 0;
    virtual IPanel& panelTopLeft() = 0;
};
inline Ref<ITopBar>& TopBar() {
    static Ref<ITopBar> owner;
    return owner;
}

/// The pause screen of the running level.
class ILevelPause {
public:
    virtual ~ILevelPause() = default;
    virtual void PauseOpen() = 0;
    virtual void ResumePress() = 0; ///< goes on with the level, or back from a page of the pause
};
inline Ref<ILevelPause>& LevelPause() {
    static Ref<ILevelPause> owner;
    return owner;
}

/// A scene whose own view is raised again when its state is on top: map, garage, launch pad, arena lobby.
class IMainView {
public:
    virtual ~IMainView() = default;
    virtual void OnMainView() = 0;
};
inline Ref<IMainView>& MapView() {
    static Ref<IMainView> owner;
    return owner;
}
inline Ref<IMainView>& GarageView() {
    static Ref<IMainView> owner;
    return owner;
}
inline Ref<IMainView>& LaunchPadView() {
    static Ref<IMainView> owner;
    return owner;
}
inline Ref<IMainView>& ArenaLobbyView() {
    static Ref<IMainView> owner;
    return owner;
}

/// The panel that a state stands for, while one is there: going back hides it.
inline Ref<IPanel>& PanelOf(Contracts::Game::GameState state) {
    static std::map<Contracts::Game::GameState, Ref<IPanel>> panels;
    return panels[state];
}

/// The attention markers on a screen's buttons.
class IMarkerSystem {
public:
    virtual ~IMarkerSystem() = default;
    /// Reckons anew what deserves one.
    virtual void ReInit() = 0;
};
inline Ref<IMarkerSystem>& MapMarkerSystem() {
    static Ref<IMarkerSystem> owner;
    return owner;
}
inline Ref<IMarkerSystem>& GarageMarkerSystem() {
    static Ref<IMarkerSystem> owner;
    return owner;
}

/// The premium shop's screen.
class IPremiumShop : public virtual IPanel {
public:
    CLASS_ENUM(Sections, none, special_offers, resourcesByRuby, cars, cards, ruby)

    using IPanel::Show;
    virtual void Show(Sections section, bool needReplaseLocalPrevState) = 0;
    virtual void ShowInfoPopup(Contracts::Purchaser_v2::Type item) = 0;
    virtual bool IsInfoPopupShowed() const = 0;
    virtual void HideInfoPopup() = 0;
    virtual void ReInitSpecialOffers() = 0;
    virtual void OnBuyCar(int carId) = 0;

    /// What a gift or an offer gave has been presented.
    virtual Event<Contracts::Purchaser_v2::Type>& onPremiumBuy() = 0;
    /// Something was bought for rubies, resources or cards.
    virtual Event<>& onCommonBuy() = 0;
    virtual Event<>& onBuyVIP() = 0;
};
inline Ref<IPremiumShop>& Shop() {
    static Ref<IPremiumShop> owner;
    return owner;
}

/// The window of an offer that has come up.
class INewOfferPanel : public virtual IPanel {
public:
    virtual void ReInit(Contracts::Purchaser_v2::Type offer) = 0;
};
inline Ref<INewOfferPanel>& PanelNewSpecOffer() {
    static Ref<INewOfferPanel> owner;
    return owner;
}
/// The icon of an offer on the map, and the windows that come up with it.
class IMapOffers : public virtual IPanel {
public:
    virtual void TryShow() = 0;
    /// Adds what the player's stars have earned.
    virtual void CheckSpecialOffers() = 0;
    virtual void CheckCountPlayLevelsEventCurrentCar() = 0;
    // Each opens a window if there is something to tell.
    virtual bool TryShowNewSpecOffers() = 0;
    virtual bool TryShowAgainSpecOffers() = 0;
    virtual bool TryShowSpecOffersBeforeRemove() = 0;
};
inline Ref<IMapOffers>& MapOffers() {
    static Ref<IMapOffers> owner;
    return owner;
}
/// Sells the repair of a road that is blocked.
class IRoadOffer : public virtual IPanel {
public:
    virtual void ReInit(int lockedBlockId) = 0;
    virtual bool IsUnlocked() const = 0;
};
inline Ref<IRoadOffer>& RoadOffer() {
    static Ref<IRoadOffer> owner;
    return owner;
}

/// The panels that map, garage, launch pad and lobby share; each may be null.
class IBaseUI {
public:
    virtual ~IBaseUI() = default;
    virtual IPanel* DailyBonus() { return nullptr; }
    virtual IPanel* WeeklyMissions() { return nullptr; }
    virtual IPanel* Settings() { return nullptr; }
    virtual IPanel* Credits() { return nullptr; }
    virtual ITopBar* TopPanelUI() = 0;
};

/// Those of the loaded scene.
inline Ref<IBaseUI>& BaseUI() {
    static Ref<IBaseUI> owner;
    return owner;
}

/// A loop in the background that start-up runs and quitting stops. Starting a running one is an error.
struct BackgroundHandler {
    std::string name;
    std::function<bool()> isRunned;
    std::function<void()> run;
    std::function<void()> stop;
};
/// In the order in which start-up runs them; each subsystem adds its own.
inline std::vector<BackgroundHandler>& BackgroundHandlers() {
    static std::vector<BackgroundHandler> handlers;
    return handlers;
}
inline void RestartBackgroundHandlers() {
    for (const auto& handler : BackgroundHandlers()) {
        if (handler.isRunned()) handler.stop();
        handler.run();
    }
}

/// True while a tutorial leads the player; the back key does nothing then.
inline bool& IsActiveTutorial() {
    static bool active = false;
    return active;
}
