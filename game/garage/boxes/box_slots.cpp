#include "game/garage/boxes/box_slots.h"

#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/icons.h"
#include "game/data/progress/game_section.h"
#include "game/ui/pictures.h"

COMPONENT(ItemSlotUI)
COMPONENT(SlotsBoxUnlockingManagerUI)

void ItemSlotUI::Init(std::shared_ptr<Progress::SlotBoxUnlocking> slot) {
    _slot = std::move(slot);
    // Ignores presses on an outdated view: the box may have opened meanwhile.
    for (const auto& [state, view] : _views._keyValuePairs)
        for (Button* button : view->GetAllInChildren<Button>())
            button->onClick.Add(*this, [this, state] {
                if (_slot->CurrentState() == state) onClick(state);
            });
    ReInit();
}

void ItemSlotUI::ReInit() {
    const State state = _slot->CurrentState();
    if (state == State::LockedSlot) ShowPrice();
    for (const auto& [key, view] : _views._keyValuePairs) view->SetActive(key == state);

    auto& look = *Get<Animator>();
    look.SetBool("is_WAITING", !Progress::GetNotUnlockingBoxes().empty());
    look.SetBool("is_READY", state == State::UnlockedBox);
    _imgBox->Object().SetActive(_slot->IsExistBox());
    _arrowPlaceHolder->Object().SetActive(state != State::UnlockingBox); // nothing to press while the box unlocks
    const auto* box = _slot->ContainedBox();
    if (!box) return;
    Pictures::Show(*_imgBox, box->Ico);
    _undexBoxParticleSystem->colors = {box->undexBoxParticleSystemColor};
}

void ItemSlotUI::ShowPrice() {
    const auto& [kind, amount] = SlotsForUnlockingBoxesConfig::Instance().FindById(Id())->price;
    const bool isForStars = kind.Is<GameConstants::StarEnum>();
    Get<Animator>()->SetBool("is_STARS", isForStars);
    (isForStars ? _txtStars : _txtPrice)->SetText(std::to_string(amount));
    Pictures::Show(*_imgPrice, ProxyEnumData::GetSpriteBy(kind, -1));
    _imgPrice->color.reset(); // takes the color of the button's text: the icon's own color wouldn't be visible on the button
}

void ItemSlotUI::OnFrame() {
    if (_slot->CurrentState() != State::UnlockingBox) return;
    _free->SetActive(Progress::game().VIP_Active);
    _txtTimeLeft->SetText(_slot->TimeLeft());
    _imgFillAmount->SetValue(float(_slot->ProgressUnlockingNormalized()));
}

void SlotsBoxUnlockingManagerUI::GenerateSlots() {
    _slotsItems.DestroyAll();
    for (const auto& slot : Progress::slotsBoxUnlockingManager().Offered()) {
        ItemSlotUI& item = _slotsItems.CreateNewItem();
        item.Init(slot);
        item.onClick.Add(*this, [this, &item](ItemSlotUI::State state) {
            switch (state) {
            case ItemSlotUI::State::LockedSlot: return onClickBuySlot(item);
            case ItemSlotUI::State::WaitForBox: return onClickPickBox(item);
            case ItemSlotUI::State::UnlockingBox: return onClickUnlockingState(item);
            case ItemSlotUI::State::UnlockedBox: return onClickOpenBox(item);
            }
        });
    }
}

void SlotsBoxUnlockingManagerUI::ReInit() {
    _boxesItemsCount->ReInit();
    for (const auto& item : Slots()) item->ReInit();
}
