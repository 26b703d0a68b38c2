#pragma once

#include "game/garage/equipment_inventory.h"
#include "game/garage/merge_ui.h"

/// Merging: the places, the tiles of the inventory and the panel with the price always tell the same.
class GarageMergeController : public Component {
public:
    using Item = Progress::Equipments::Item;

    /// The player's car had one of the merged items, and has to be seen without it.
    Event<EquipmentType> onUnEquip;

    void Open(UIEquipmentsInventory& inventory);
    /// Gives everything back. Harmless when it isn't open.
    void Close();
    /// A tile of the inventory: into the merge, or out again.
    void OnClickItem(const Item& item);
    void TakeOut(const Item& item);
    /// One is being pulled: the places that would take it. Ends with `UpdateVisual`.
    void ShowWhereItFits(const Item& item);
    void UpdateVisual();
    /// Closes what refuses an item. False when it isn't open.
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
    Ref<UIEquipmentsInventory> _inventory; ///< while it is open
    MergeSystem _merge;
};
