#pragma once

#include "game/contracts/panels.h"
#include "game/contracts/top_bar.h"
#include "game/garage/cars_list.h"
#include "game/garage/cars_panel.h"
#include "game/garage/garage_categories.h"
#include "game/map/map_ui.h"

/// All panels of the garage. Each member refers to the panel on the object of the same name.
class Garage_UI : public Component {
public:
    Ref<GarageCarsManager> CarsManager;
    Ref<::CarInfoRightPanelUI> CarInfoRightPanelUI;
    Ref<::UpgradeCarModal> UpgradeCarModal;
    Ref<IPanel> EquipmentsInventory, EquipmentInfoUI, CarsSlots;
    Ref<IPanel> CircleFlyingDrones;
    Ref<IPanel> MergeUI, MergeEquipmentInfo;
    Ref<IPanel> SlotsBoxUnlockingManagerUI, PickBoxModal, UnlockingBoxModal;

    Ref<GarageCategoriesV3> GarageCategories;
    /// The area in which a drag turns the car.
    Ref<TouchOverHandler> SectorTouchOverHandlerForRotateCar;

    FIELDS_OF(Component, CarsManager, CarInfoRightPanelUI, UpgradeCarModal, EquipmentsInventory, EquipmentInfoUI, CarsSlots, CircleFlyingDrones,
              MergeUI, MergeEquipmentInfo, SlotsBoxUnlockingManagerUI, PickBoxModal, UnlockingBoxModal, GarageCategories,
              SectorTouchOverHandlerForRotateCar)
};
