#pragma once

#include "game/map/briefing.h"
#include "game/map/locations.h"
#include "game/map/top_bar.h"
#include "game/services/pane_download_addressables.h"
#include "game/services/rate_us.h"
#include "game/ui/letterbox.h"

#include <functional>

/// The row of places at the bottom of the map. A place that isn't open yet has no button.
class MapBottomFunctionalUI : public AnimPanel {
public:
    ICustomButton& ButtonGarage() { return *_btnGarage; }
    ICustomButton& ButtonArena() { return *_btnArena; }
    ICustomButton& ButtonCinema() { return *_btnCinema; }
    ICustomButton& ButtonLaunchPad() { return *_btnLaunchPad; }
    ICustomButton& ButtonLibrary() { return *_btnLibrary; }
    ICustomButton& ButtonCenteringToCar() { return *_btnCenteringToCar; }
    /// Shows the buttons of all places that are open.
    void ShowOpenPlaces();

    FIELDS_OF(AnimPanel, _btnGarage, _btnArena, _btnCinema, _btnLaunchPad, _btnCenteringToCar, _btnLibrary)

protected:
    void OnCreated() override { ShowOpenPlaces(); }

private:
    Ref<CustomButton> _btnGarage, _btnArena, _btnCinema, _btnLaunchPad, _btnCenteringToCar, _btnLibrary;
};

/// Shown before a level if the car carries no bomb.
class PanelNoBombsEquiped : public ScreenPanel {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::NoBombsEquiped; }
    static PanelNoBombsEquiped* Spawn(Transform* parent);
    /// `onPressProceed` is called if the player goes on without a bomb. The other button leads to the bombs in the garage.
    void Init(std::function<void()> onPressProceed) { _onPressProceed = std::move(onPressProceed); }

    FIELDS_OF(ScreenPanel, _btnEquipBomb, _btnProceed)

protected:
    void OnCreated() override;

private:
    Ref<Button> _btnEquipBomb, _btnProceed;
    std::function<void()> _onPressProceed;
};

/// Asks whether to leave the game. In the garage, it also offers to go to the map.
class Map_UI_PanelExit : public ScreenPanel {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Exit; }
    void ExitYes_Press();
    void GoToMap();

    FIELDS_OF(ScreenPanel, ExitYes_But, ExitNo_But)
    METHODS_OF(ScreenPanel, GoToMap)

protected:
    void OnCreated() override;

private:
    Ref<Button> ExitYes_But, ExitNo_But;
};

class Map_UI : public Component {
public:
    MapBottomFunctionalUI& BottomFunctionalUI() { return *_bottomFunctionalUI; }
    ::RateUsPanel* RateUsPanel() const { return _rateUsPanel.Get(); }

    Ref<BrieffingUI_v3> Brieffing;
    Ref<Map_UI_Locations> Locations;
    Ref<IPanel> Cinema;
    Ref<Letterbox> CinematicLines;
    Ref<PanelNoBombsEquiped> pnlNoBombsEquiped;
    Ref<PaneDownloadAddressables> paneDownloadAddressables;

    FIELDS_OF(Component, Brieffing, Locations, Cinema, pnlNoBombsEquiped, paneDownloadAddressables, CinematicLines, _bottomFunctionalUI, _rateUsPanel)

private:
    Ref<MapBottomFunctionalUI> _bottomFunctionalUI;
    Ref<::RateUsPanel> _rateUsPanel;
};
