#pragma once

#include "game/contracts/game_states.h"
#include "game/garage/garage_screen.h"
#include "game/ui/custom_button.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/scrolls.h"
#include "game/ui/views_manager.h"

/// Tile of one car in the list.
class UIGarageCarItem : public Component {
public:
    Event<UIGarageCarItem&> onPress;
    int CarId = -1;

    /// Shows whether the car is owned, selected for play, and can be upgraded.
    void UpdateVisual(bool isSelectedToPlay);
    void SetFocuse(bool focused);

    FIELDS_OF(Component, _btn, _carIco, _panelSelectedMarker, _panelMarker)

protected:
    void OnCreated() override;

private:
    Ref<Button> _btn;
    Ref<Image> _carIco;
    Ref<AbstractPanel> _panelSelectedMarker, _panelMarker;
};

/// A list of all cars, owned ones first. The selected car is on the stand; below the list is the button that picks it for play.
class GarageCarsManager : public GarageScreen {
public:
    CLASS_ENUM(CarSelectStates, Select, Selected, Locked)

    /// The listener decides whether the car gets selected.
    Event<UIGarageCarItem&> onClickCarItem;
    /// Creates the tiles, in the saved game's current order. Call once.
    void GenerateCars();
    void UpdateVisual();
    void SelectCarElemUI(UIGarageCarItem& item);
    void ScrollTo(const UIGarageCarItem& item);
    /// Null if the car has no tile.
    UIGarageCarItem* FindUIElemByCarId(int carId) const;
    void SimulatePressCarItem(int carId);
    /// Selects the car `step` places further down the list, wrapping around at its ends.
    void SimulatePressNext(int step);
    UIGarageCarItem* GetCurrentSelectedElement() const { return _currentSelectedElement.Get(); }
    CustomButton& ButtonSelect() const { return *_btnSelect; }

    Game::GameState GameState() const override { return Game::GameState::Cars; }

    FIELDS_OF(GarageScreen, _carsItems, _scrollSystem, _btnSelect, _panelSelected, _panelLocked)

protected:
    void OnCreated() override;

private:
    void UpdateCarSelectState();

    IerarchyItems<UIGarageCarItem> _carsItems;
    Ref<ScrollSystem> _scrollSystem;
    Ref<CustomButton> _btnSelect;
    Ref<AbstractPanel> _panelSelected, _panelLocked;
    EnumViewsManager<CarSelectStates> _carSelectStates;
    Ref<UIGarageCarItem> _currentSelectedElement;
};

/// The arrows beside the car that lead to the previous and the next one.
class GaragePaneChoose : public AnimPanel {
public:
    void NextCar(int step);
    FIELDS_OF(AnimPanel, CarsManager, btnLeft, btnRight)

protected:
    void OnCreated() override;

private:
    static constexpr float InputPause = 0.8f; // seconds for which the arrows are disabled while the cars change
    Routine PauseInput();
    Ref<GarageCarsManager> CarsManager;
    Ref<Button> btnLeft, btnRight;
};
