#include "game/tutorial/stages.h"

#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "game/garage/markers.h"
#include "game/shell/game.h"

COMPONENT(ButtonLevelClickMapStageTutorial)
COMPONENT(ClickButtonUIStageTutorial)
COMPONENT(ClickEquipmentItemInInventoryStageTutorial)
COMPONENT(ClickEquipmentItemWhichCanMergeInInventoryStageTutorial)
COMPONENT(ClickSlotForBoxStageTutorial)
COMPONENT(PickBoxInModalStageTutorial)
COMPONENT(WaitForHideUnboxingStageTutorial)

void ButtonLevelClickMapStageTutorial::SetTask() {
    _prevStateIsCanRotate = std::exchange(_cameraRotator->isCanRotateWithTouch, false);
    _cameraRotator->RotateToTargetRot(_mapLevelItem->GetTransform().Rotation());
    CompleteOn(_mapLevelItem->onClick);
    TutorialUI().Shade->ShadeWitchCutOut();
    TutorialUI().Arrow->PointAt(_arrowPlaceHolder.Get());
}

void ButtonLevelClickMapStageTutorial::OnLateFrame() {
    if (!IsRunned() || !Camera::Main()) return;
    const Vec3 picture = Camera::Main()->WorldToScreen(_mapLevelItem->Top());
    _arrowPlaceHolder->MoveTo(Canvas::FromPixels({picture.x, picture.y}));
}

void ClickButtonUIStageTutorial::SetTask() {
    CompleteOn(_button->GetInChildren<Button>()->onClick); // `CustomButton`'s own event isn't raised if the press hides the button
    Highlight(_button->Get<Widget>(), _button->ArrowPlaceHolder ? _button->ArrowPlaceHolder->Get<Widget>() : nullptr);
}

void ClickEquipmentItemInInventoryStageTutorial::SetTask() {
    TutorialUI().Shade->ShowShade();
    Start(AskWhenShown());
}

Routine ClickEquipmentItemInInventoryStageTutorial::AskWhenShown() {
    co_await RealSeconds(0.25f);
    UIItemEquipment* item = Choose();
    if (item) {
        _equipmentsInventory->ScrollTo(*item);
        CompleteOn(item->onClick);
    }
    Highlight(item ? item->Get<Widget>() : nullptr);
}

UIItemEquipment* ClickEquipmentItemInInventoryStageTutorial::Choose() const {
    const auto items = _equipmentsInventory->Elements();
    return _equipmentIndex >= 0 && size_t(_equipmentIndex) < items.size() ? items[size_t(_equipmentIndex)] : nullptr;
}

UIItemEquipment* ClickEquipmentItemWhichCanMergeInInventoryStageTutorial::Choose() const {
    const auto canMerge = MarkerSystem::GetUniqueEquipmentsCanMerge();
    for (UIItemEquipment* tile : _equipmentsInventory->Elements())
        if (std::ranges::find(canMerge, tile->EquipmentData()) != canMerge.end()) return tile;
    return nullptr;
}

void ClickSlotForBoxStageTutorial::SetTask() {
    const auto& slots = _slotsManagerUI->Slots();
    ItemSlotUI* slot = _slotIndex >= 0 && size_t(_slotIndex) < slots.size() ? slots[size_t(_slotIndex)].Get() : nullptr;
    for (auto* event : {&_slotsManagerUI->onClickPickBox, &_slotsManagerUI->onClickOpenBox})
        CompleteOn(*event, [slot](ItemSlotUI& pressed) { return &pressed == slot; });
    Highlight(slot ? slot->Get<Widget>() : nullptr, slot ? &slot->ArrowPlaceHolder() : nullptr);
}

void PickBoxInModalStageTutorial::SetTask() {
    const Transform& boxes = _pickingBoxModal->BoxesItemsCount().BoxesPlaceHolder();
    CompleteOn(_pickingBoxModal->BoxesItemsCount().onPickedBox);
    Highlight(boxes.ChildCount() > 0 ? boxes.Get<Widget>() : nullptr, boxes.ChildCount() > 0 ? boxes.Child(0).Get<Widget>() : nullptr);
}

Routine WaitForHideUnboxingStageTutorial::WaitForEnd() {
    co_await NextFrame();
    co_await Until([] { return Game::CurrentState() != Game::GameState::Unboxing; });
    Complete();
}
