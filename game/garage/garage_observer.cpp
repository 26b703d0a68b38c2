#include "game/garage/garage_observer.h"

#include "game/shell/screens.h"

namespace {
using State = Contracts::Game::GameState;
using Panels = std::initializer_list<IPanel*>;
void Hide(Panels panels) {
    for (IPanel* panel : panels)
        if (panel) panel->Hide();
}
}

void Garage_Observer::Init() {
    const auto whenShown = [this](IPanel* panel, std::vector<IPanel*> hidden) {
        if (!panel) return;
        panel->onShow().Add(*this, [hidden = std::move(hidden)] {
            for (IPanel* each : hidden)
                if (each) each->Hide();
        });
    };
    IPanel *const cars = _ui.CarsManager.Get(), *const carInfo = _ui.CarInfoRightPanelUI.Get(), *const inventory = _ui.EquipmentsInventory.Get(),
                  *const itemInfo = _ui.EquipmentInfoUI.Get(), *const slots = _ui.CarsSlots.Get(), *const merge = _ui.MergeUI.Get(),
                  *const mergeInfo = _ui.MergeEquipmentInfo.Get(), *const boxes = _ui.SlotsBoxUnlockingManagerUI.Get(),
                  *const daily = PanelOf(State::DailyBonus), *const weekly = PanelOf(State::WeeklyMissions),
                  *const upgrade = _ui.UpgradeCarModal.Get(), *const pick = _ui.PickBoxModal.Get(), *const unlock = _ui.UnlockingBoxModal.Get();
    // Windows, too: who skips a lesson may have one open.
    whenShown(boxes, {cars, inventory, slots, merge, daily, weekly, carInfo, mergeInfo, itemInfo, upgrade});
    whenShown(cars, {merge, slots, inventory, daily, weekly, boxes, mergeInfo, itemInfo, pick, unlock});
    whenShown(inventory, {cars, boxes, carInfo, upgrade, pick, unlock});
    whenShown(slots, {merge, mergeInfo});
    whenShown(merge, {slots, boxes, itemInfo});
}

void Garage_Observer::OnShowGarage() {
    Hide({_ui.UpgradeCarModal.Get(), _ui.PickBoxModal.Get(), _ui.UnlockingBoxModal.Get(), _ui.CarInfoRightPanelUI.Get(), _ui.MergeEquipmentInfo.Get(),
          _ui.EquipmentInfoUI.Get(), _ui.MergeUI.Get(), PanelOf(State::Exit)});
    _ui.GarageCategories->Panel().Show();
}

void Garage_Observer::HideScreens() {
    Hide({_ui.CarsManager.Get(), _ui.EquipmentsInventory.Get(), _ui.CarsSlots.Get(), _ui.CarInfoRightPanelUI.Get(), _ui.MergeUI.Get(),
          _ui.SlotsBoxUnlockingManagerUI.Get(), &_ui.GarageCategories->Panel(), _ui.MergeEquipmentInfo.Get(), _ui.EquipmentInfoUI.Get(),
          _ui.PickBoxModal.Get(), _ui.UnlockingBoxModal.Get(), _ui.UpgradeCarModal.Get()});
}
