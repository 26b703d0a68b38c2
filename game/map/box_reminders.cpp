#include "game/map/box_reminders.h"

#include "engine/ui/visuals.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"
#include "game/ui/pictures.h"

COMPONENT(ItemBoxReminder)
COMPONENT(BoxesReminders)

using State = Progress::SlotBoxUnlocking::State;

void ItemBoxReminder::OnFrame() {
    if (!_slot) return;
    const State state = _slot->CurrentState();
    auto& look = *Get<Animator>();
    look.SetBool("is_LOCKED", state == State::LockedSlot);
    look.SetBool("is_EMPTY", state == State::WaitForBox);
    look.SetBool("is_READY", state == State::UnlockedBox);
    if (state == State::UnlockingBox) _unlockingProgressFill->SetValue(float(_slot->ProgressUnlockingNormalized()));
    if (_shownBox == _slot->containsBoxId) return;
    _shownBox = _slot->containsBoxId;
    if (const auto* box = _slot->ContainedBox()) Pictures::Show(*_imageBox, box->Ico);
}

void BoxesReminders::OnCreated() {
    for (const auto& slot : Progress::slotsBoxUnlockingManager().Offered()) _items.CreateNewItem().Init(slot);
    btnGoToGarage->onClick.Add(*this, [] { Game::OpenGarage(Game::OpenAfterLoadGarage::GiftBoxes); });
}
