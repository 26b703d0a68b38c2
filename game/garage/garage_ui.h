#pragma once

#include "game/contracts/owners.h"
#include "game/garage/cars_list.h"
#include "game/garage/cars_panel.h"
#include "game/garage/garage_categories.h"
#include "game/map/map_ui.h"

/// All panels of the garage. One that the scene doesn't hold is null, and everybody goes on without it. A panel gets here by
/// its object's name: `CarsSlots` is the panel on the nearest object below that is called so. Whoever builds one may give its
/// line here its own class.
class Garage_UI : public Component, public IBaseUI {
public:
    // Cars
    Ref<GarageCarsManager> CarsManager;
    Ref<::CarInfoRightPanelUI> CarInfoRightPanelUI;
    Ref<::UpgradeCarModal> UpgradeCarModal;
    // Equipment
    Ref<IPanel> EquipmentsInventory, EquipmentInfoUI, CarsSlots;
    Ref<IPanel> CircleFlyingDrones;
    // Merging
    Ref<IPanel> MergeUI, MergeEquipmentInfo;
    // Gift boxes
    Ref<IPanel> SlotsBoxUnlockingManagerUI, PickBoxModal, UnlockingBoxModal;

    Ref<GarageCategoriesV3> GarageCategories;
    Ref<Map_UI_PanelExit> PanelExit;
    /// Where a drag turns the car.
    Ref<TouchOverHandler> SectorTouchOverHandlerForRotateCar;

    IPanel* DailyBonus() override { return _dailyBonus.Get(); }
    IPanel* WeeklyMissions() override { return _weeklyMissions.Get(); }
    IPanel* Settings() override { return _settings.Get(); }
    IPanel* Credits() override { return _credits.Get(); }
    ITopBar* TopPanelUI() override { return _topPanelUI.Get(); }

    FIELDS_OF(Component, CarsManager, CarInfoRightPanelUI, UpgradeCarModal, EquipmentsInventory, EquipmentInfoUI, CarsSlots, CircleFlyingDrones,
              MergeUI, MergeEquipmentInfo, SlotsBoxUnlockingManagerUI, PickBoxModal, UnlockingBoxModal, GarageCategories, PanelExit,
              SectorTouchOverHandlerForRotateCar, _dailyBonus, _weeklyMissions, _settings, _credits, _topPanelUI)

protected:
    void OnCreated() override;

private:
    Ref<IPanel> _dailyBonus, _weeklyMissions, _settings, _credits;
    Ref<UI_TopPane> _topPanelUI;
};
