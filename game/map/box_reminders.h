#pragma once

#include "engine/ui/controls.h"
#include "game/data/progress/boxes.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/panel.h"

/// A small view of one box slot.
class ItemBoxReminder : public Component {
public:
    void Init(std::shared_ptr<Progress::SlotBoxUnlocking> slot) { _slot = std::move(slot); }
    FIELDS_OF(Component, _imageBox, _unlockingProgressFill)

protected:
    void OnEnabled() override {
        _shownBox.reset();
        OnFrame(); // updates immediately, for the first frame
    }
    void OnFrame() override;

private:
    Ref<Image> _imageBox;
    Ref<Bar> _unlockingProgressFill;
    std::shared_ptr<Progress::SlotBoxUnlocking> _slot;
    std::optional<int> _shownBox; ///< -1: empty slot; unset: nothing shown yet
};

/// Shows on the map how soon the gift boxes will be unlocked. A button opens them in the garage.
class BoxesReminders : public Panel {
public:
    FIELDS_OF(Panel, _items, btnGoToGarage)

protected:
    void OnCreated() override;

private:
    IerarchyItems<ItemBoxReminder> _items;
    Ref<Button> btnGoToGarage;
};
