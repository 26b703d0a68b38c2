#pragma once

#include "game/garage/equipment_inventory.h"
#include "game/garage/merge_ui.h"

/// Controls merging: keeps the merge slots, the inventory's tiles and the price panel in sync.
class GarageMergeController : public Component {
public:
    using Item = Progress::Equipments::Item;

    /// Fired when a merged item was on the player's car, so that the car gets updated.
    Event<EquipmentType> onUnEquip;

    void Open(UIEquipmentsInventory& inventory);
    /// Gives all items back to the inventory. Does nothing if merging isn't open.
    void Close();
    /// Adds an item from the inventory to the merge, or takes it out again.
    void OnClickItem(const Item& item);
    void TakeOut(const Item& item);
    /// Highlights the merge slots that would take the dragged item. `UpdateVisual` ends this.
    void ShowWhereItFits(const Item& item);
    void UpdateVisual();
    /// Closes the warning about an item of the top tier. False if it isn't open.
    bool GoBack();

    FIELDS_OF(Component, MergeUI, MergeEquipmentInfo, pnlAttentionMaxEquipmentTier)

protected:
    void OnCreated() override;

private:
    void OnClickMergeActive();
    void OnClickMergeDeActive();

    Ref<::MergeUI> MergeUI;
    Ref<::MergeEquipmentInfo> MergeEquipmentInfo;
    Ref<PanelAttentionMaxEquipmentTier> pnlAttentionMaxEquipmentTier;
    Ref<UIEquipmentsInventory> _inventory; ///< null unless merging is open
    MergeSystem _merge;
};
