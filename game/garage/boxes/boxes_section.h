#pragma once

#include "game/contracts/shop.h"
#include "game/garage/boxes/box_modals.h"
#include "game/garage/boxes/box_slots.h"
#include "game/garage/garage_categories.h"
#include "game/ui/move_element.h"

/// The gift boxes: puts them into slots, opens them early, and presents what was in them.
class GarageBoxes : public GarageSection {
public:
    Category OwnCategory() const override { return Category::Boxes; }
    void Open() override;
    void Refresh() override { _slots->ReInit(); }

    FIELDS_OF(GarageSection, _slots, _pickBoxModal, _unlockingBoxModal, _flight)

protected:
    void OnFirstFrame() override;

private:
    void OnBuySlot(ItemSlotUI& slot);
    void OnPickBox(ItemSlotUI& slot);
    void OnPickedInModal(BoxItemUI& item);
    void OnPickedInList(BoxItemUI& item);
    void OnOpenBox(ItemSlotUI& slot);

    Ref<SlotsBoxUnlockingManagerUI> _slots;
    Ref<SlotsForBoxesPickBoxModal> _pickBoxModal;
    Ref<SlotsForBoxesUnlockingBoxModal> _unlockingBoxModal;
    Ref<UI_MoveElementSystem> _flight; ///< moves a box to its slot
    int _slotForBoxesProgressId = -1;  ///< slot for which the player chooses a box in the modal
};
