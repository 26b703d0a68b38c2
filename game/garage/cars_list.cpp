#include "game/garage/cars_list.h"

#include "engine/ui/visuals.h"
#include "game/data/config/cars.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/garage/markers.h"

COMPONENT(UIGarageCarItem)
COMPONENT(GarageCarsManager)
COMPONENT(GaragePaneChoose)

namespace {
constexpr float RingWidth = 10; ///< width of the highlight around the selected tile
constexpr float Before = 90;    ///< units kept visible above the selected tile: half of the previous tile, to show that the list goes on
}

void UIGarageCarItem::OnCreated() {
    _btn->onClick.Add(*this, [this] { onPress(*this); });
}
void UIGarageCarItem::SetFocuse(bool focused) { Get<Animator>()->SetBool("is_FOCUSE", focused); }

void UIGarageCarItem::UpdateVisual(bool isSelectedToPlay) {
    Get<Animator>()->SetBool("is_LOCKED", !Progress::cars().IsBuyedCarFromId(CarId));
    _carIco->SetPicture(CarsData::Instance().GetCarData(CarId)->Ico);
    _panelSelectedMarker->SwitchTo(isSelectedToPlay);
    _panelMarker->SwitchTo(MarkerSystem::IsExistMarker(CarId));
}

void GarageCarsManager::OnCreated() {
    _carSelectStates.AddView(CarSelectStates::Select, *_btnSelect);
    _carSelectStates.AddView(CarSelectStates::Selected, *_panelSelected);
    _carSelectStates.AddView(CarSelectStates::Locked, *_panelLocked);
    _carSelectStates.HideAll();
}

void GarageCarsManager::GenerateCars() {
    _carsItems.DestroyAll();
    for (const auto& car : Progress::Cars::SortByDecendingBuyed(Progress::cars().List, true)) {
        auto& item = _carsItems.CreateNewItem();
        item.CarId = car->ID;
        item.onPress.Add(*this, [this](UIGarageCarItem& pressed) {
            onClickCarItem(pressed);
            _scrollSystem->Get<ScrollView>()->Show(*pressed.Get<Widget>(), RingWidth); // the tile may have been partly hidden
        });
    }
}

void GarageCarsManager::UpdateVisual() {
    for (const auto& item : _carsItems.GetAllElements()) item->UpdateVisual(item->CarId == Progress::game().CurrentCarId);
    UpdateCarSelectState();
}

void GarageCarsManager::UpdateCarSelectState() {
    if (!_currentSelectedElement) return;
    const int carId = _currentSelectedElement->CarId;
    _carSelectStates.SwitchTo(!Progress::cars().IsBuyedCarFromId(carId) ? CarSelectStates::Locked
                              : carId == Progress::game().CurrentCarId  ? CarSelectStates::Selected
                                                                        : CarSelectStates::Select);
}

void GarageCarsManager::SelectCarElemUI(UIGarageCarItem& item) {
    if (_currentSelectedElement) _currentSelectedElement->SetFocuse(false);
    item.SetFocuse(true);
    _currentSelectedElement = &item;
    UpdateCarSelectState();
}

void GarageCarsManager::ScrollTo(const UIGarageCarItem& item) {
    _scrollSystem->ScrollTo(*item.Get<Widget>(), ScrollSystem::Pivot::Top, ScrollSystem::ScrollingType::Vertical, -Before);
}

UIGarageCarItem* GarageCarsManager::FindUIElemByCarId(int carId) const {
    const auto& items = _carsItems.InstantietedItemsInPlaceHolder();
    const auto found = std::ranges::find_if(items, [carId](const auto& item) { return item->CarId == carId; });
    return found == items.end() ? nullptr : found->Get();
}
void GarageCarsManager::SimulatePressCarItem(int carId) {
    if (auto* item = FindUIElemByCarId(carId)) onClickCarItem(*item);
}
void GarageCarsManager::SimulatePressNext(int step) {
    const int count = _carsItems.CountInstantieted(), index = _carsItems.IndexOf(*_currentSelectedElement) + step;
    auto& item = *_carsItems.GetAllElements()[size_t((index + count) % count)];
    onClickCarItem(item);
    ScrollTo(item);
}

void GaragePaneChoose::OnCreated() {
    btnLeft->onClick.Add(*this, [this] { NextCar(-1); });
    btnRight->onClick.Add(*this, [this] { NextCar(1); });
    CarsManager->onShow().Add(*this, [this] { Show(); });
    CarsManager->onHide().Add(*this, [this] { Hide(); });
}
void GaragePaneChoose::NextCar(int step) {
    CarsManager->SimulatePressNext(step);
    Start(PauseInput());
}
Routine GaragePaneChoose::PauseInput() {
    const auto allow = [this](bool state) {
        for (const auto& button : {btnLeft, btnRight}) button->SetInteractable(state);
    };
    allow(false);
    co_await Seconds(InputPause);
    allow(true);
}
