#include "game/garage/cars_panel.h"

#include "engine/core/text.h"
#include "engine/ui/visuals.h"
#include "game/data/config/equipment.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/shop.h"
#include "game/data/purchaser.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

COMPONENT(UISlotsLineVizualizer)
COMPONENT(UICarRank)
COMPONENT(UICarInfo)
COMPONENT(LockedCarView)
COMPONENT(UpgradeCarView)
COMPONENT(MaxUpgradedCarView)
COMPONENT(CarInfoRightPanelUI)
COMPONENT(CarUpgradePrices)
COMPONENT(UpgradeCarModal)

using Unlock = CarsData::CarUnlockType;
using ButtonModel = CarFunctionalActiveButtonModel;

void UISlotsLineVizualizer::ReInit(int carId) {
    _ierarchyItemsSlotsMini.DestroyAll();
    const auto car = Progress::cars().ReturnCar(carId);
    for (const EquipmentType kind : {EquipmentType::Bomb, EquipmentType::Drone, EquipmentType::Gadget, EquipmentType::Turret, EquipmentType::Ram})
        for (const auto& slot : car->GetSlotsBy(kind)) {
            Box& tile = _ierarchyItemsSlotsMini.CreateNewItem();
            tile.style = slot->isUnlocked ? "Tile" : "Well";
            auto& icon = *tile.GetInChildren<Image>();
            icon.SetPicture("icon:" + (slot->isUnlocked ? EquipmentsManager::GetEquipmentIco(kind) : "lock"));
            icon.opacity = slot->isUnlocked ? 1 : 0.4f;
        }
}

void UICarInfo::ReInit(const CarInfoModel& model, bool isShowNextUpgrade) {
    const int level = model.CurrentIndexLevelUpgrade();
    const bool hasNext = !model.IsMaxUpgraded();
    _txtCarName->SetText(Localizator::ByKey(model.CarName()));
    _carRankCurrent->ReInit(level);
    _carCurrentCards->SetCount("×" + std::to_string(model.CurrentCards()));
    _carCurrentCards->SetSprite(model.CarConfig().CardUpgIco);
    _statsVizualizer->ReInit({model.carId, level, isShowNextUpgrade && hasNext ? level + 1 : level});
    if (_slotsLineVizualizer) _slotsLineVizualizer->ReInit(model.carId);
    if (!_panelNext) return;
    _panelNext->SwitchTo(hasNext);
    _carRankNext->ReInit(level + 1);
}

std::vector<CarsData::Car::UnlockData> LockedCarView::GetFilteredUnlocksForVisual(const CarsData::Car& car) {
    auto unlocks = car.unlocks;
    if (!car.IsUnlockedBy(Unlock::ExclusiveInSpecOffer)) return unlocks;
    const bool isOffered = Progress::premShop().IsContainsItemVisual_SpecOffersByType(car.exlusiveSpecOffer);
    std::erase_if(unlocks, [isOffered](const auto& unlock) { return unlock.type == (isOffered ? Unlock::ByReal : Unlock::ExclusiveInSpecOffer); });
    return unlocks;
}

ButtonModel LockedCarView::GenerateActiveButton(const CarsData::Car& car, const CarsData::Car::UnlockData& unlock) {
    switch (unlock.type) {
    case Unlock::None: return {};
    case Unlock::ByReal: {
        const auto type = Purchaser_v2::GetTypeSKU_byCarID(car.ID);
        const int stars = PremiumShopGoods::StarsToOpen(type);
        if (stars == 0) return {ButtonModel::ButtonType::Buy, type, Localizator::ByKey("FREE")};
        return {ButtonModel::ButtonType::Buy, type, Format("{} {}/{}", Pictures::TextTag("star"), Progress::game().AllStars(), stars)};
    }
    case Unlock::ExclusiveInSpecOffer: return {ButtonModel::ButtonType::Buy, car.exlusiveSpecOffer, Localizator::ByKey("FREE")};
    default: break;
    }
    const int needed = unlock.type == Unlock::ByStars ? car.NeedStarsToUnlock : 7; // only the caption for stars shows this number
    return {ButtonModel::ButtonType::Unlock, {}, Localizator::ByKey(unlock.unlockCaptionKey, std::to_string(needed))};
}

void LockedCarView::Init() {
    for (const auto& [type, button] : _dictTypeButtons._keyValuePairs)
        button->onClick().Add(*this, [this, type = type] { onClickButton(_models.at(type), _carId); });
}

void LockedCarView::ReInit(const CarInfoModel& model) {
    _carId = model.carId;
    _models.clear();
    for (const auto& unlock : GetFilteredUnlocksForVisual(model.CarConfig())) {
        const ButtonModel active = GenerateActiveButton(model.CarConfig(), unlock);
        _models[active.type] = active;
    }
    for (const auto& [type, button] : _dictTypeButtons._keyValuePairs) {
        const auto found = _models.find(type);
        button->SwitchTo(found != _models.end());
        if (found == _models.end()) continue;
        const bool isOpen = PremiumShopGoods::StarsToOpen(found->second.skuType) == 0;
        button->Button().SetInteractable(isOpen);
        button->StateManager().SwitchState(isOpen ? ButtonStateManager::States::Normal : ButtonStateManager::States::UnActive);
        button->GetInChildren<Text>()->SetText(found->second.buttonText);
    }
}

void UpgradeCarView::Init() {
    _button->onClick().Add(*this, [this] { onClickUpgrade(_carInfoModel); });
}

void UpgradeCarView::ReInit(const CarInfoModel& model) {
    using States = ButtonStateManager::States;
    _carInfoModel = model;
    _button->StateManager().SwitchState(model.IsCanUpgrade() ? States::Normal : States::UnActive);
    if (!_imgFill) {
        // The upgrade window shows a price instead of the progress. If the player can't pay it, the button leads to the shop.
        const char* icon = model.IsCanUpgrade() ? "arrow-up" : "shopping-cart";
        _button->GetInChildren<Text>()->SetText(Format("<icon={}> {}", icon, Localizator::ByKey("UPGRADE")));
        return;
    }
    const int need = model.NeedCardsToUpgrade(), shown = std::clamp(model.CurrentCards(), 0, need);
    _txtCurrentAndNeedCards->SetText(Format("{}/{}", shown, need));
    _imgFill->SetValue(float(shown) / float(need));
}

void CarInfoRightPanelUI::OnCreated() {
    for (const Ref<AbstractCarView>& view : std::vector<Ref<AbstractCarView>>{_lockedCarView, _upgradeCarView, _maxUpgradedCarView}) {
        _viewsManager.AddView(*view);
        view->Init();
    }
    _lockedCarView->onClickButton.Add(*this, [this](const ButtonModel& model, int carId) { onClickFunctionButton(model, carId); });
    _upgradeCarView->onClickUpgrade.Add(*this, [this](const CarInfoModel& model) { onClickUpgrade(model); });
}

void CarInfoRightPanelUI::UpdateVisual() {
    _carInfo->ReInit(_carInfoModel, false);
    if (!_carInfoModel.IsBuyed()) _viewsManager.SwitchTo<LockedCarView>();
    else if (_carInfoModel.IsMaxUpgraded()) _viewsManager.SwitchTo<MaxUpgradedCarView>();
    else _viewsManager.SwitchTo<UpgradeCarView>();
    _viewsManager.Current()->ReInit(_carInfoModel);
}

void CarUpgradePrices::ReInit(const CarInfoModel& model) {
    Clear();
    if (model.IsMaxUpgraded()) return;
    const int cards = model.CurrentCards(), need = model.NeedCardsToUpgrade();
    const std::string& picture = model.CarConfig().CardUpgIco;
    const std::string mark = "<icon=id-card> "; // distinguishes upgrade cards from the car itself
    if (model.IsCanUpgradeByCards()) CreateItem(mark + std::to_string(need), picture, true);
    else if (model.CarUpgradeConfig().isUpgradeOnlyByCards) CreateItem(mark + Format("{}/{}", cards, need), picture, cards >= need);
    else ReInit(model.NeedResourcesToUpgrade());
    // Shrinks prices that are too long for their row.
    const float needed = Get<Row>()->Arrange(0, 0, false).x, room = Get<Widget>()->size.x;
    GetTransform().SetLocalScale(Vec3::One() * std::min(1.0f, room / needed));
}

void UpgradeCarModal::OnCreated() {
    _upgradeCarView->Init();
    _upgradeCarView->onClickUpgrade.Add(*this, [this](const CarInfoModel& model) { onClickUpgrade(model); });
}

void UpgradeCarModal::UpdateVisual() {
    const bool isTop = _carInfoModel.IsMaxUpgraded();
    _carInfo->ReInit(_carInfoModel, true);
    _maxUpgradeCarView->SwitchTo(isTop);
    _upgradeCarView->SwitchTo(!isTop);
    _upgradeCarView->ReInit(_carInfoModel);
    _carUpgradePrices->ReInit(_carInfoModel);
}

void UpgradeCarModal::FinishUpgrade() {
    if (!_carInfoModel.IsCanUpgrade()) return Hide(); // without showing the next price, whose red would look like a failure
    UpdateVisual();
    Start(PauseInput());
    Object().Find("Window")->Get<Animator>()->SetTrigger(AnimatorParams::IsOn);
}
Routine UpgradeCarModal::PauseInput() {
    Button& button = *_upgradeCarView->GetInChildren<Button>();
    button.SetInteractable(false);
    co_await RealSeconds(0.5f);
    button.SetInteractable(true);
}
