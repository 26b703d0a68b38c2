#pragma once

#include "game/garage/boxes/box_modals.h"
#include "game/garage/boxes/box_slots.h"
#include "game/garage/equipment_inventory.h"
#include "game/map/map_camera.h"
#include "game/map/map_planet.h"
#include "game/tutorial/pattern_tutorial.h"

/// Step: open a level on the map. Until then the globe can't be turned, and the backdrop has a hole for the level.
class ButtonLevelClickMapStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _mapLevelItem, _cameraRotator, _arrowPlaceHolder)

protected:
    void SetTask() override;
    void OnLateFrame() override;
    void OnLeave() override { _cameraRotator->isCanRotateWithTouch = _prevStateIsCanRotate; }

private:
    Ref<Map_Level_Item> _mapLevelItem;
    Ref<MapCameraRotator> _cameraRotator;
    Ref<Widget> _arrowPlaceHolder; ///< the hole in the backdrop, which follows the level
    bool _prevStateIsCanRotate = true;
};

class ClickButtonUIStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _button)

protected:
    void SetTask() override;

private:
    Ref<CustomButton> _button;
};

/// Step: select the inventory item at `_equipmentIndex`.
class ClickEquipmentItemInInventoryStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _equipmentsInventory, _equipmentIndex)

protected:
    void SetTask() override;
    /// The item to select. Null if there is none.
    virtual UIItemEquipment* Choose() const;

    Ref<UIEquipmentsInventory> _equipmentsInventory;

private:
    Routine AskWhenShown();
    int _equipmentIndex = 0;
};

/// Step: select an item that can be merged. Use once per lesson, since it would find the same item again.
class ClickEquipmentItemWhichCanMergeInInventoryStageTutorial : public ClickEquipmentItemInInventoryStageTutorial {
public:
    FIELDS_OF(ClickEquipmentItemInInventoryStageTutorial)

protected:
    UIItemEquipment* Choose() const override;
};

/// Step: press a box slot, either to fill it or to open a finished box.
class ClickSlotForBoxStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _slotsManagerUI, _slotIndex)

protected:
    void SetTask() override;

private:
    Ref<SlotsBoxUnlockingManagerUI> _slotsManagerUI;
    int _slotIndex = 0;
};

/// Step: choose one of the boxes offered.
class PickBoxInModalStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _pickingBoxModal)

protected:
    void SetTask() override;

private:
    Ref<SlotsForBoxesPickBoxModal> _pickingBoxModal;
};

/// Step: wait until the player has closed the rewards.
class WaitForHideUnboxingStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial)

protected:
    void SetTask() override { Start(WaitForEnd()); }

private:
    Routine WaitForEnd();
};
