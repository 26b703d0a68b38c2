#pragma once

#include "game/contracts/owners.h"

/// Keeps the shared panels of a scene out of each other's way: whatever opens hides what it would cover. Made with the scene's
/// controller and gone with it; scenes with panels of their own override the handlers.
class BaseSceneObserver : public Tracked {
public:
    explicit BaseSceneObserver(IBaseUI& ui) : baseUI(ui) {}
    virtual void Init();

protected:
    virtual void OnShowPremiumShop();
    virtual void OnStateCredits();
    virtual void OnShowUnboxing();
    virtual void OnStateDailyBonus();
    virtual void OnStateWeeklyMissions();
    virtual void OnStateSettings();

    IBaseUI& baseUI;

    template<class Panel> static void HidePanel(Panel* panel) {
        if (panel) panel->Hide();
    }
    void HideReminders() {
        if (auto* bar = baseUI.TopPanelUI()) bar->panelBoxesReminders().Hide();
    }
    void HideShopButton() {
        if (auto* bar = baseUI.TopPanelUI()) bar->panelPremShopWithResources().Hide();
    }
};

/// In the arena's lobby the main view has neither boxes nor the shop's button.
class ArenaLobby_Observer : public BaseSceneObserver {
public:
    /// `onStateLobby`: the lobby is what the player sees again.
    ArenaLobby_Observer(IBaseUI& ui, Event<>& onStateLobby) : BaseSceneObserver(ui), _onStateLobby(onStateLobby) {}
    void Init() override;

private:
    void OnStateLobby();

    Event<>& _onStateLobby;
};
