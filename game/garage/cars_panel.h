#pragma once

#include "engine/ui/text_widget.h"
#include "game/contracts/game_states.h"
#include "game/data/car_info_model.h"
#include "game/ui/custom_button.h"
#include "game/ui/price_views.h"
#include "game/ui/stat_views.h"
#include "game/ui/views_manager.h"

#include <map>

/// A car's places in a row of small icons: what goes there, or a lock.
class UISlotsLineVizualizer : public Component {
public:
    void ReInit(int carId);
    FIELDS_OF(Component, _ierarchyItemsSlotsMini)

private:
    IerarchyItems<Box> _ierarchyItemsSlotsMini;
};

/// How far a car is upgraded; it begins at 1.
class UICarRank : public Component {
public:
    void ReInit(int indexLevelUpgrade) { _txtLevel->SetText(std::to_string(indexLevelUpgrade + 1)); }
    FIELDS_OF(Component, _txtLevel)

private:
    Ref<Text> _txtLevel;
};

/// A car's name, level, cards and values. What a screen doesn't show has no widget there.
class UICarInfo : public Component {
public:
    /// `isShowNextUpgrade`: compared with the next step.
    void ReInit(const CarInfoModel& model, bool isShowNextUpgrade);
    FIELDS_OF(Component, _txtCarName, _carCurrentCards, _carRankCurrent, _carRankNext, _panelNext, _statsVizualizer, _slotsLineVizualizer)

private:
    Ref<Text> _txtCarName;
    Ref<UICarRank> _carRankCurrent, _carRankNext;
    Ref<UIItemCount> _carCurrentCards;
    Ref<AbstractPanel> _panelNext; ///< of what the next step leads to; away at the end of the ladder
    Ref<UICarStatsVizualizer> _statsVizualizer;
    Ref<UISlotsLineVizualizer> _slotsLineVizualizer;
};

/// What can be done for a car: one of several, by how it stands.
class AbstractCarView : public Panel {
public:
    virtual void Init() {}
    virtual void ReInit(const CarInfoModel&) {}
    FIELDS_OF(Panel)
};

/// A way to get a car: one is given the car, or led to where it is won.
struct CarFunctionalActiveButtonModel {
    CLASS_ENUM(ButtonType, None = -1, Buy = 1, Unlock)
    ButtonType type = ButtonType::None;
    Contracts::Purchaser_v2::Type skuType{};
    std::string buttonText;
};

/// How a car that isn't owned can be had.
class LockedCarView : public AbstractCarView {
public:
    using ButtonModel = CarFunctionalActiveButtonModel;
    Event<const ButtonModel&, int> onClickButton; ///< with the car's id

    void Init() override;
    void ReInit(const CarInfoModel& model) override;
    /// While its own offer runs, a car comes by that alone.
    static std::vector<CarsData::Car::UnlockData> GetFilteredUnlocksForVisual(const CarsData::Car& car);

    FIELDS_OF(AbstractCarView, _dictTypeButtons)

private:
    static ButtonModel GenerateActiveButton(const CarsData::Car& car, const CarsData::Car::UnlockData& unlock);

    InspectorDictionary<ButtonModel::ButtonType, Ref<CustomButton>> _dictTypeButtons;
    std::map<ButtonModel::ButtonType, ButtonModel> _models;
    int _carId = 0;
};

/// The way to the next step: cards so far, and the button. In the upgrade window the cards are named by the price.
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

/// The car that has the focus: its values, its places, and what can be done for it.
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

/// What the next step costs: cards, where they do, else resources.
class CarUpgradePrices : public UIPrices {
public:
    using UIPrices::ReInit;
    void ReInit(const CarInfoModel& model);
    FIELDS_OF(UIPrices)
};

/// The window that takes a car's next step.
class UpgradeCarModal : public AbstractModal {
public:
    Event<const CarInfoModel&> onClickUpgrade;

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::UpgradeCarModal; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.resources = true, .shop = true}; }
    void SetCar(const CarInfoModel& model) { _carInfoModel = model; }
    void UpdateVisual();
    /// The price isn't covered.
    void Refuse() { _carUpgradePrices->Refuse(); }
    /// After an upgrade: waits a moment, so that a double tap takes one step, and closes if the next one is too dear.
    void Rest() { Start(GoOn()); }

    FIELDS_OF(AbstractModal, _carInfo, _upgradeCarView, _maxUpgradeCarView, _carUpgradePrices)

protected:
    void OnCreated() override;

private:
    Routine GoOn();

    Ref<UICarInfo> _carInfo;
    Ref<UpgradeCarView> _upgradeCarView;
    Ref<MaxUpgradedCarView> _maxUpgradeCarView;
    Ref<CarUpgradePrices> _carUpgradePrices;
    CarInfoModel _carInfoModel{0};
};
