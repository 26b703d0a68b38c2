#include "game/garage/garage_observer.h"

#include "game/shell/screens.h"

using State = Contracts::Game::GameState;
using Panels = std::vector<Ref<IPanel>>;

void Garage_Observer::Init() {
    const auto whenShown = [this](IPanel& panel, std::initializer_list<Panels> hidden) {
        panel.onShow().Add(*this, [hidden = std::vector(hidden)] {
            for (const Panels& panels : hidden)
                for (const auto& each : panels) each->Hide();
        });
    };
    // Includes windows, as skipping a lesson may leave one open.
    const Panels cars = {_ui.CarsManager, _ui.CarInfoRightPanelUI, _ui.UpgradeCarModal},
                 equipment = {_ui.CarsSlots, _ui.EquipmentsInventory, _ui.EquipmentInfoUI, _ui.MergeUI, _ui.MergeEquipmentInfo},
                 boxes = {_ui.SlotsBoxUnlockingManagerUI, _ui.PickBoxModal, _ui.UnlockingBoxModal},
                 gifts = {PanelOf(State::DailyBonus), PanelOf(State::WeeklyMissions)};
    whenShown(*_ui.CarsManager, {equipment, boxes, gifts});
    whenShown(*_ui.EquipmentsInventory, {cars, boxes});
    whenShown(*_ui.SlotsBoxUnlockingManagerUI, {cars, equipment, gifts});
    whenShown(*_ui.CarsSlots, {{_ui.MergeUI, _ui.MergeEquipmentInfo}});
    whenShown(*_ui.MergeUI, {{_ui.CarsSlots, _ui.EquipmentInfoUI}});
}

void Garage_Observer::HideScreens() {
    for (const auto& panel :
         Panels{_ui.CarInfoRightPanelUI, _ui.EquipmentsInventory, _ui.EquipmentInfoUI, _ui.MergeEquipmentInfo, &_ui.GarageCategories->Panel()})
        panel->Hide();
}
