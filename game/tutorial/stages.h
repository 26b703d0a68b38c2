#pragma once

#include "game/garage/boxes/box_modals.h"
#include "game/garage/boxes/box_slots.h"
#include "game/garage/equipment_inventory.h"
#include "game/map/map_camera.h"
#include "game/map/map_planet.h"
#include "game/tutorial/pattern_tutorial.h"

/// Go to that level. The globe stands still meanwhile, and the shade leaves the level free.
class ButtonLevelClickMapStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _mapLevelItem, _cameraRotator, _arrowPlaceHolder)

protected:
    void Ask() override;
    void OnLateFrame() override;
    void OnLeave() override { _cameraRotator->isCanRotateWithTouch = _prevStateIsCanRotate; }

private:
    Ref<Map_Level_Item> _mapLevelItem;
    Ref<MapCameraRotator> _cameraRotator;
    Ref<Widget> _arrowPlaceHolder; ///< the hole in the shade, which follows the level
    bool _prevStateIsCanRotate = true;
};

/// Press that button.
class ClickButtonUIStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _button)

protected:
    void Ask() override;

private:
    Ref<CustomButton> _button;
};

/// Take that item of the inventory.
class ClickEquipmentItemInInventoryStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _equipmentsInventory, _equipmentIndex)

protected:
    void Ask() override;
    /// Null when there is none.
    virtual UIItemEquipment* Choose() const;

    Ref<UIEquipmentsInventory> _equipmentsInventory;

private:
    Routine AskWhenShown();
    int _equipmentIndex = 0;
};

/// Take an item that can be merged. Once in a lesson: it would find the same one again.
class ClickEquipmentItemWhichCanMergeInInventoryStageTutorial : public ClickEquipmentItemInInventoryStageTutorial {
public:
    FIELDS_OF(ClickEquipmentItemInInventoryStageTutorial)

protected:
    UIItemEquipment* Choose() const override;
};

/// Fill that place for boxes, or open what is ready there.
class ClickSlotForBoxStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _slotsManagerUI, _slotIndex)

protected:
    void Ask() override;

private:
    Ref<SlotsBoxUnlockingManagerUI> _slotsManagerUI;
    int _slotIndex = 0;
};

/// Choose one of the boxes that are offered.
class PickBoxInModalStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial, _pickingBoxModal)

protected:
    void Ask() override;

private:
    Ref<SlotsForBoxesPickBoxModal> _pickingBoxModal;
};

/// See what was won.
class WaitForHideUnboxingStageTutorial : public AbstractStageTutorial {
public:
    FIELDS_OF(AbstractStageTutorial)

protected:
    void Ask() override { Start(WaitForEnd()); }

private:
    Routine WaitForEnd();
};
