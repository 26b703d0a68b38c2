#pragma once

#include "game/garage/equipment_drones.h"
#include "game/garage/equipment_info.h"
#include "game/garage/equipment_slots.h"
#include "game/garage/garage_categories.h"
#include "game/garage/merge_controller.h"

/// Which part of the equipment section is open: the car's slots or merging.
ENUM(EquipmentsTab, None = -1, Inventory, Merge)

class EquipmentsFunctionalCategories : public AbstractButtonsCategories<EquipmentsTab> {
public:
    EquipmentsTab Current() const override { return _current; }
    void SetCurrent(EquipmentsTab tab) override { _current = tab; }
    FIELDS_OF(AbstractButtonsCategories<EquipmentsTab>)

private:
    EquipmentsTab _current = EquipmentsTab::None;
};

/// The player's equipment: the inventory, and beside it the slots of their car or the merge screen.
class GarageEquipment : public GarageSection {
public:
    using Item = Progress::Equipments::Item;

    Category OwnCategory() const override { return Category::Equipment; }
    void Open() override;
    void Refresh() override;
    bool GoBack() override;

    FIELDS_OF(GarageSection, EquipmentsFunctionalCategories, EquipmentsInventory, EquipmentInfoUI, CarsSlots, CircleFlyingDrones, Merge)

protected:
    void OnCreated() override;

private:
    void OnTab(EquipmentsTab tab);
    bool IsMerging() const { return EquipmentsFunctionalCategories->Current() == EquipmentsTab::Merge; }
    void OnChangedFilter(UIEquipmentsInventory::FilterType from, UIEquipmentsInventory::FilterType to);
    void OnClickItem(UIItemEquipment& tile);
    void OnClickSlot(const ItemEquipmentSlot& slot);
    void ShowInfo(UIItemEquipment& tile);

    void OnEquip(const Item& item);
    void OnUnEquip(const Item& item);
    void PutInto(int slotId, const Item& item, bool isSwap);
    void EndSwap();
    /// Drag and drop. `OnDrag` highlights the slots that fit the item, `OnDragUp` ends that.
    void OnDrag(const Item& item);
    void OnDragUp();
    void OnDropOnSlot(ItemEquipmentSlot& slot, const Item& item);
    void OnDropBack(const Item& item);
    /// Call after an item was mounted on the displayed car, or removed from it.
    void OnEquipUnEquip(EquipmentType type, bool isSwap);
    void ShowDrones();

    Ref<::EquipmentsFunctionalCategories> EquipmentsFunctionalCategories;
    Ref<UIEquipmentsInventory> EquipmentsInventory;
    Ref<::EquipmentInfoUI> EquipmentInfoUI;
    Ref<::CarsSlots> CarsSlots;
    Ref<CircleFlyingDronesManager> CircleFlyingDrones;
    Ref<GarageMergeController> Merge;
    Item _equipmentDataToEquip; ///< item to equip once the player has chosen a slot for it
};
