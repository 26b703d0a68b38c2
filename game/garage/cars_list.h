#pragma once

#include "game/contracts/game_states.h"
#include "game/garage/garage_screen.h"
#include "game/ui/custom_button.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/scrolls.h"
#include "game/ui/views_manager.h"

/// One car of the list.
class UIGarageCarItem : public Component {
public:
    Event<UIGarageCarItem&> onPress;
    int CarId = -1;

    /// Owned or not, driven or not, and whether something can be done for it.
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

/// The player's cars, one below the other, the owned ones first. One has the focus: it stands on the stand, and what can be done
/// with it lies under the list.
class GarageCarsManager : public GarageScreen {
public:
    CLASS_ENUM(CarSelectStates, Select, Selected, Locked)

    /// Whoever hears it decides whether the car gets the focus.
    Event<UIGarageCarItem&> onClickCarItem;
    /// Once, in the order that the saved game has now.
    void GenerateCars();
    void UpdateVisual();
    void SelectCarElemUI(UIGarageCarItem& item);
    void ScrollTo(const UIGarageCarItem& item);
    /// Null for a car without a tile.
    UIGarageCarItem* FindUIElemByCarId(int carId) const;
    void SimulatePressCarItem(int carId);
    /// So many places down the list, and round at its ends.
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

/// The arrows beside the car, to the one before and the next one.
class GaragePaneChoose : public AnimPanel {
public:
    void NextCar(int step);
    FIELDS_OF(AnimPanel, CarsManager, btnLeft, btnRight)

protected:
    void OnCreated() override;

private:
    static constexpr float TimeToRest = 0.8f; // seconds; the car needs them
    Routine Rest();
    Ref<GarageCarsManager> CarsManager;
    Ref<Button> btnLeft, btnRight;
};
