#include "game/garage/cars_section.h"

#include "engine/sound/sound.h"
#include "game/data/garage_transactions.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/purchaser.h"
#include "game/garage/garage_controller.h"
#include "game/map/recurring/gift_tile.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"

COMPONENT(GarageCars)

namespace {
Garage_Controller& Garage() { return *Garage_Controller::Instance(); }
Garage_UI& UI() { return *Garage().UI; }
GarageCarsManager& List() { return *UI().CarsManager; }
}

void GarageCars::OnFirstFrame() {
    List().onClickCarItem.Add(*this, &GarageCars::Choose);
    List().ButtonSelect().onClick().Add(*this, &GarageCars::SelectToPlay);
    UI().CarInfoRightPanelUI->onClickFunctionButton.Add(*this, &GarageCars::OnFunctionButton);
    UI().CarInfoRightPanelUI->onClickUpgrade.Add(*this, [](const CarInfoModel& model) {
        UI().UpgradeCarModal->SetCar(model);
        UI().UpgradeCarModal->UpdateVisual();
        UI().UpgradeCarModal->Show();
    });
    UI().UpgradeCarModal->onClickUpgrade.Add(*this, &GarageCars::Upgrade);
    List().GenerateCars();
}

void GarageCars::Open() {
    List().Show();
    Refresh();
    auto* item = List().FindUIElemByCarId(Progress::game().CurrentCarId);
    if (!item) return;
    Choose(*item);
    List().ScrollTo(*item);
}

void GarageCars::Refresh() {
    List().UpdateVisual();
    if (!List().GetCurrentSelectedElement()) return;
    UI().CarInfoRightPanelUI->UpdateVisual();
    if (!_isUpgrading) UI().UpgradeCarModal->UpdateVisual(); // otherwise `FinishUpgrade` decides what the window shows
}

void GarageCars::Choose(UIGarageCarItem& item) {
    List().SelectCarElemUI(item);
    UI().CarInfoRightPanelUI->SetCarModel(CarInfoModel(item.CarId));
    UI().CarInfoRightPanelUI->UpdateVisual();
    UI().CarInfoRightPanelUI->Show();
    Garage().CarPlatform->TryChangeCar(item.CarId);
}

void GarageCars::SelectToPlay() {
    const int car = List().GetCurrentSelectedElement()->CarId;
    if (!Progress::cars().IsBuyedCarFromId(car)) return;
    GarageTransactions::SelectCar(car);
    Garage().ReInitAllEquipmentsByType(Garage().PlayerModelSelectedCar(), EquipmentType::Bomb, false);
    Garage().UpdateVisual();
}

void GarageCars::Upgrade(const CarInfoModel& model) {
    const auto payment = model.UpgradeButtonType();
    const auto& boxes = Progress::identifiedGiftBoxesManager().giftBoxes;
    const size_t boxesBefore = boxes.size();
    _isUpgrading = true;
    const auto result = GarageTransactions::Upgrade(model.carId, model.CurrentIndexLevelUpgrade()); // fires an event that refreshes all screens
    _isUpgrading = false;
    if (result == Transaction::Result::CantPay) {
        UI().UpgradeCarModal->ShowCantPay();
        UI().UpgradeCarModal->Hide(); // the window would cover the shop
    }
    if (result != Transaction::Result::Done) return;
    auto& stand = *Garage().CarPlatform;
    payment == CarInfoModel::UpgradeButtons::UpgradeByCards ? stand.PlayAnimUpgradingCarByCards() : stand.PlayAnimUpgradingCarByResources();
    Sound::PlayOnce("event:/UI/upgrade");
    std::vector<Reward> won; // some upgrades come with a gift box
    for (size_t i = boxesBefore; i < boxes.size(); ++i) won.push_back({.box = boxes[i]->type});
    TellStored(won);
    UI().UpgradeCarModal->FinishUpgrade();
}

void GarageCars::OnFunctionButton(const CarFunctionalActiveButtonModel& model, int carId) {
    if (model.type == CarFunctionalActiveButtonModel::ButtonType::Unlock) return OpenWhereWon(*CarsData::Instance().GetCarData(carId));
    PresentRewards(Purchaser_v2::EnrollmentItemToProgress(model.skuType), Reward::BoxType::Cards, {});
    SelectToPlay();
    Garage().CarPlatform->UnlockedAnim();
}

void GarageCars::OpenWhereWon(const CarsData::Car& car) {
    using Unlock = CarsData::CarUnlockType;
    if (car.IsUnlockedBy(Unlock::ByStars)) Garage().Press(Category::Boxes);
    if (car.IsUnlockedBy(Unlock::ByDailyBonus)) PanelOf(Game::GameState::DailyBonus)->Show();
    if (car.IsUnlockedBy(Unlock::ByWeekly)) PanelOf(Game::GameState::WeeklyMissions)->Show();
    if (car.IsUnlockedBy(Unlock::ByMap)) Game::OpenMap(Game::OpenAfterLoadMap::RotateToLevel, car.CarLockedOn_PackIndex, car.CarLockedOn_LevelIndex);
}
