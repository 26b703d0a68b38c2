#include "game/garage/boxes/boxes_section.h"

#include "engine/device/device.h"
#include "engine/sound/sound.h"
#include "engine/ui/visuals.h"
#include "game/contracts/top_bar.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/box_transactions.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"
#include "game/garage/garage_controller.h"
#include "game/garage/unboxing/reward_unboxing_controller.h"

COMPONENT(GarageBoxes)

using Sections = IPremiumShop::Sections;

void GarageBoxes::OnFirstFrame() {
    _slots->GenerateSlots();
    _slots->onClickBuySlot.Add(*this, &GarageBoxes::OnBuySlot);
    _slots->onClickPickBox.Add(*this, &GarageBoxes::OnPickBox);
    _slots->onClickUnlockingState.Add(*this, [this](ItemSlotUI& slot) {
        if (IsActiveTutorial()) return;
        _unlockingBoxModal->ReInit(slot.Slot());
        _unlockingBoxModal->Show();
    });
    _slots->onClickOpenBox.Add(*this, &GarageBoxes::OnOpenBox);
    _slots->BoxesItemsCount().onPickedBox.Add(*this, &GarageBoxes::OnPickedInList);
    _pickBoxModal->BoxesItemsCount().onPickedBox.Add(*this, &GarageBoxes::OnPickedInModal);
    _unlockingBoxModal->onFailUnlockByKey.Add(*this, [this] {
        Shop()->Show(Sections::resourcesByRuby);
        _unlockingBoxModal->Hide();
    });
}

void GarageBoxes::Open() {
    _slots->Show();
    _slots->ReInit();
    Garage_Controller::Instance()->CarPlatform->TryChangeCar(Progress::game().CurrentCarId);
}

void GarageBoxes::OnBuySlot(ItemSlotUI& slot) {
    const auto result = BoxTransactions::BuySlot(slot.Id());
    if (result == Transaction::Result::CantPay) Shop()->Show(Sections::ruby);
    if (result == Transaction::Result::Done) Sound::PlayOnce("event:/UI/buy");
    TopBar()->ReInitResources(false);
    slot.ReInit();
}

void GarageBoxes::OnPickBox(ItemSlotUI& slot) {
    if (Progress::GetNotUnlockingBoxes().empty()) {
        Sound::PlayOnce("event:/UI/ui_refuse");
        return;
    }
    _slotForBoxesProgressId = slot.Id();
    _pickBoxModal->Show();
}

void GarageBoxes::OnPickedInModal(BoxItemUI& item) {
    const auto slot = Progress::slotsBoxUnlockingManager().FindById(_slotForBoxesProgressId);
    if (slot) slot->InsertBox(item.Boxes().back()->progressId);
    _pickBoxModal->Hide();
}

void GarageBoxes::OnPickedInList(BoxItemUI& item) {
    const auto free = Progress::slotsBoxUnlockingManager().FindFree();
    const auto found = std::ranges::find_if(_slots->Slots(), [&](const auto& slot) { return slot->Slot() == free; });
    if (found == _slots->Slots().end()) return item.ShowNoFreeSlot();
    const auto box = item.Boxes().back();
    _flight->Init(SerializedEnum::GenerateBy(box->type), (*found)->ArrowPlaceHolder().Center(), item.Picture().Center());
    _flight->StartMove();
    (*found)->AwaitBox();
    free->InsertBox(box->progressId);
}

void GarageBoxes::OnOpenBox(ItemSlotUI& slot) {
    const auto type = slot.Slot()->ContainsBoxType();
    const bool withKey = slot.Slot()->isBoxUnlockedWithAKey;
    if (const auto* box = slot.Slot()->ContainedBox()) Device::HideMessage(Localizator::ByKey(box->notificationKey));
    auto rewards = BoxTransactions::OpenBox(slot.Id());
    slot.ReInit();
    RewardUnboxingController::Instance()->ShowOpened(type, withKey, std::move(rewards));
}
