#pragma once

#include "game/map/map_ui.h"
#include "game/shell/scene_observer.h"

/// Keeps the panels of the map out of each other's way.
class MapObserver : public BaseSceneObserver {
public:
    explicit MapObserver(Map_UI& ui) : BaseSceneObserver(ui), _ui(ui) {}
    void Init() override;
    /// The planet itself is what one sees again.
    void OnStateMap();
    void OnShowCinematic();

protected:
    void OnShowPremiumShop() override;
    void OnStateCredits() override;
    void OnShowUnboxing() override;
    void OnStateDailyBonus() override;
    void OnStateWeeklyMissions() override;
    void OnStateSettings() override;
    void OnStateCinema();

private:
    void HideOwn(bool briefing = true, bool noBombs = true);

    Map_UI& _ui;
};
