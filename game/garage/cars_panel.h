#pragma once

#include "engine/ui/text_widget.h"
#include "game/contracts/game_states.h"
#include "game/data/car_info_model.h"
#include "game/ui/custom_button.h"
#include "game/ui/price_views.h"
#include "game/ui/stat_views.h"
#include "game/ui/views_manager.h"

#include <map>

/// A car's equipment slots as a row of small icons: the kind of item, or a lock.
class UISlotsLineVizualizer : public Component {
public:
    void ReInit(int carId);
    FIELDS_OF(Component, _ierarchyItemsSlotsMini)

private:
    IerarchyItems<Box> _ierarchyItemsSlotsMini;
};

/// A car's upgrade level, counted from 1.
class UICarRank : public Component {
public:
    void ReInit(int indexLevelUpgrade) { _txtLevel->SetText(std::to_string(indexLevelUpgrade + 1)); }
    FIELDS_OF(Component, _txtLevel)

private:
    Ref<Text> _txtLevel;
};

/// A car's name, level, cards and stats. Screens leave out the widgets that they don't need.
class UICarInfo : public Component {
public:
    /// `isShowNextUpgrade` compares the stats with those of the next upgrade level.
    void ReInit(const CarInfoModel& model, bool isShowNextUpgrade);
    FIELDS_OF(Component, _txtCarName, _carCurrentCards, _carRankCurrent, _carRankNext, _panelNext, _statsVizualizer, _slotsLineVizualizer)

private:
    Ref<Text> _txtCarName;
    Ref<UICarRank> _carRankCurrent, _carRankNext;
    Ref<UIItemCount> _carCurrentCards;
    Ref<AbstractPanel> _panelNext; ///< the next upgrade level; hidden when there is none
    Ref<UICarStatsVizualizer> _statsVizualizer;
    Ref<UISlotsLineVizualizer> _slotsLineVizualizer;
};

/// Shows what the player can do with a car. There is one view for each state of a car.
class AbstractCarView : public Panel {
public:
    virtual void Init() {}
    virtual void ReInit(const CarInfoModel&) {}
    FIELDS_OF(Panel)
};

/// A button for getting a car: gives it immediately, or leads to where it can be won.
struct CarFunctionalActiveButtonModel {
    CLASS_ENUM(ButtonType, None = -1, Buy = 1, Unlock)
    ButtonType type = ButtonType::None;
    Contracts::Purchaser_v2::Type skuType{};
    std::string buttonText;
};

/// Shows how to get a car that the player doesn't own.
class LockedCarView : public AbstractCarView {
public:
    using ButtonModel = CarFunctionalActiveButtonModel;
    Event<const ButtonModel&, int> onClickButton; ///< passes the car's id

    void Init() override;
    void ReInit(const CarInfoModel& model) override;
    /// Returns the ways in which the player can get the car now. A running special offer replaces the regular purchase.
    static std::vector<CarsData::Car::UnlockData> GetFilteredUnlocksForVisual(const CarsData::Car& car);

    FIELDS_OF(AbstractCarView, _dictTypeButtons)

private:
    static ButtonModel GenerateActiveButton(const CarsData::Car& car, const CarsData::Car::UnlockData& unlock);

    InspectorDictionary<ButtonModel::ButtonType, Ref<CustomButton>> _dictTypeButtons;
    std::map<ButtonModel::ButtonType, ButtonModel> _models;
    int _carId = 0;
};

/// The upgrade button, and a bar that fills with the cards collected for the next upgrade. The upgrade window shows the price instead
/// of the bar.
class UpgradeCarView : public AbstractCarView {
public:
    Event<const CarInfoModel&> onClickUpgrade;

    void Init() override;
    void ReInit(const CarInfoModel& model) override;

    FIELDS_OF(AbstractCarView, _button, _imgFill, _txtCurrentAndNeedCards)

private:
    Ref<CustomButton> _button;
    Ref<Bar> _imgFill;
    Ref<Text> _txtCurrentAndNeedCards;
    CarInfoModel _carInfoModel{0};
};

class MaxUpgradedCarView : public AbstractCarView {
public:
    FIELDS_OF(AbstractCarView)
};

/// The selected car: its stats, slots and actions.
class CarInfoRightPanelUI : public AnimPanel {
public:
    Event<const CarFunctionalActiveButtonModel&, int> onClickFunctionButton;
    Event<const CarInfoModel&> onClickUpgrade;

    void SetCarModel(const CarInfoModel& model) { _carInfoModel = model; }
    void UpdateVisual();

    FIELDS_OF(AnimPanel, _carInfo, _lockedCarView, _upgradeCarView, _maxUpgradedCarView)

protected:
    void OnCreated() override;

private:
    Ref<UICarInfo> _carInfo;
    Ref<LockedCarView> _lockedCarView;
    Ref<UpgradeCarView> _upgradeCarView;
    Ref<MaxUpgradedCarView> _maxUpgradedCarView;
    ViewsManager<AbstractCarView> _viewsManager;
    CarInfoModel _carInfoModel{0};
};

/// The price of the next upgrade: in cards if the player has enough or if nothing else is accepted, otherwise in resources.
class CarUpgradePrices : public UIPrices {
public:
    using UIPrices::ReInit;
    void ReInit(const CarInfoModel& model);
    FIELDS_OF(UIPrices)
};

class UpgradeCarModal : public AbstractModal {
public:
    Event<const CarInfoModel&> onClickUpgrade;

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::UpgradeCarModal; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.resources = true, .shop = true}; }
    void SetCar(const CarInfoModel& model) { _carInfoModel = model; }
    void UpdateVisual();
    /// Call when the player can't pay.
    void ShowCantPay() { _carUpgradePrices->ShowCantPay(); }
    /// Call after an upgrade. Shows the next one, or closes the window if the player can't afford it.
    void FinishUpgrade();

    FIELDS_OF(AbstractModal, _carInfo, _upgradeCarView, _maxUpgradeCarView, _carUpgradePrices)

protected:
    void OnCreated() override;

private:
    /// Ignores presses for a moment, so that a double tap upgrades only once.
    Routine PauseInput();

    Ref<UICarInfo> _carInfo;
    Ref<UpgradeCarView> _upgradeCarView;
    Ref<MaxUpgradedCarView> _maxUpgradeCarView;
    Ref<CarUpgradePrices> _carUpgradePrices;
    CarInfoModel _carInfoModel{0};
};
