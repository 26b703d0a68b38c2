#include "game/data/progress/boxes.h"

#include "engine/core/text.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/transaction.h"
#include "game/foundation/time_left.h"

using Slot = Progress::SlotBoxUnlocking;

static const bool keepsNewerKinds = [] { // keeps kinds of boxes that only a newer version of the game knows
    EnumTableOf(GiftBoxesConfig::GiftBox::GiftBox_Type{}).KeepUnknown();
    return true;
}();

void Progress::IdentifiedGiftBoxesManeger::Add(GiftBoxesConfig::GiftBox::GiftBox_Type type) {
    giftBoxes.push_back(std::make_shared<GiftBox>());
    giftBoxes.back()->progressId = ++maxId;
    giftBoxes.back()->type = type;
    Transaction::AfterCommit(*this, [this, id = maxId] { onAddedBox(id); });
}
void Progress::IdentifiedGiftBoxesManeger::RemoveById(int boxId) {
    if (const auto box = FindById(boxId)) {
        std::erase(giftBoxes, box);
        Transaction::AfterCommit(*this, [this] { onRemovedBox(); });
    }
}

void Progress::SlotsBoxUnlockingManager::Add(int id) {
    slots.push_back(std::make_shared<SlotBoxUnlocking>());
    slots.back()->progressId = id;
}

std::vector<std::shared_ptr<Slot>> Progress::SlotsBoxUnlockingManager::Offered() {
    auto offered = slots;
    std::erase_if(offered, [](const std::shared_ptr<Slot>& slot) {
        const auto* row = SlotsForUnlockingBoxesConfig::Instance().FindById(slot->progressId);
        if (!row || row->isComingSoon) return true;
        if (row->price.Current.Is<GameConstants::StarEnum>() && game().AllStars() >= row->price.value) slot->isUnlocked = true;
        return false;
    });
    return offered;
}

void Slot::UnlockSlot() {
    isUnlocked = true;
    Transaction::AfterCommit(*this, [this] { onUnlockedSlot(); });
}

namespace {
/// The player's first boxes take their unlock times from the list `LevelsTimePickLocking`, one after another. Returns the index for
/// the next box, or nothing once the list is used up.
std::optional<size_t> NextShortTime() {
    const size_t count = GameConstants::Instance().LevelsTimePickLocking.size();
    const size_t next = size_t(std::clamp(Progress::game().LevelTimePickLockingGiftBox, -1, int(count)) + 1);
    return next < count ? std::optional(next) : std::nullopt;
}
}

double Slot::SecondsToUnlock(const GiftBoxesConfig::GiftBox& box) {
    const auto next = NextShortTime();
    return next ? double(GameConstants::Instance().LevelsTimePickLocking[*next]) : box.TimeToTakeGiftBox;
}

bool Slot::InsertBox(int boxId) {
    const auto owned = FindRecord(GetNotUnlockingBoxes(), [&](const GiftBox& box) { return box.progressId == boxId; });
    const auto* box = owned && CurrentState() == State::WaitForBox ? GiftBoxesConfig::Instance().GetGiftBoxByType(owned->type) : nullptr;
    if (!box) return false;
    const Transaction transaction;
    isUnlockedBox = isBoxUnlockedWithAKey = false;
    containsBoxId = boxId;
    startTimeToUnlocking = GameClock::Now();
    endTimeToUnlocked = startTimeToUnlocking.AddSeconds(SecondsToUnlock(*box));
    if (const auto next = NextShortTime()) game().LevelTimePickLockingGiftBox = int(*next);
    substractSecondToUnlocked = 0;
    RenewNotification();
    Transaction::AfterCommit(*this, [this, boxId] { onInsertedBox(boxId); });
    return true;
}

void Slot::RenewNotification() {
    const auto* box = isUnlockedBox ? nullptr : ContainedBox();
    idNotifications = 0;
    if (!box || box->notificationKey.empty()) return;
    DateTime ready = EndTimeToUnlockedWithSubtract();
    if (game().VIP_Active) ready = std::min(ready, startTimeToUnlocking.AddSeconds(box->TimeToTakeGiftBoxByVIP));
    idNotifications = std::max(0, game().RenewNotification(NotificationChannel(), box->notificationKey, ready - GameClock::Now()));
}

void Slot::CheckUnlocking(bool needCheckNotifi) {
    if (needCheckNotifi) RenewNotification();
    if (IsExistBox() && !isUnlockedBox && IsTimeUp(EndTimeToUnlockedWithSubtract() - GameClock::Now())) UnlockBox(false);
}

void Slot::UnlockBox(bool withAKey) {
    isUnlockedBox = true;
    if (withAKey) isBoxUnlockedWithAKey = true;
    if (idNotifications != 0) ServiceHooks::Get().clearNotification(idNotifications);
    Transaction::AfterCommit(*this, [this, id = containsBoxId] { onUnlockedBox(id); });
}

void Slot::ExtractBox() {
    isUnlockedBox = false;
    containsBoxId = UNDEFINE_BOX_ID;
    Transaction::AfterCommit(*this, [this] { onExtractedBox(); });
}

Slot::State Slot::CurrentState() const {
    if (!isUnlocked) return State::LockedSlot;
    if (!IsExistBox()) return State::WaitForBox;
    return isUnlockedBox ? State::UnlockedBox : State::UnlockingBox;
}
GiftBoxesConfig::GiftBox::GiftBox_Type Slot::ContainsBoxType() const {
    const auto box = identifiedGiftBoxesManager().FindById(containsBoxId);
    return box ? box->type : GiftBoxesConfig::GiftBox::GiftBox_Type::none;
}
const GiftBoxesConfig::GiftBox* Slot::ContainedBox() const {
    const auto type = ContainsBoxType();
    return type == GiftBoxesConfig::GiftBox::GiftBox_Type::none ? nullptr : GiftBoxesConfig::Instance().GetGiftBoxByType(type);
}
Keys Slot::KeyTypeForUnlockBox() const {
    const auto* box = ContainedBox();
    return box ? box->KeyUnlock : Keys::None;
}
double Slot::ProgressUnlockingNormalized() const {
    const double length = (endTimeToUnlocked - startTimeToUnlocking).TotalSeconds();
    return length <= 0 ? 1 : ((GameClock::Now() - startTimeToUnlocking).TotalSeconds() + substractSecondToUnlocked) / length;
}
std::string Slot::TimeLeft() const { return GetStrTimeLeft(EndTimeToUnlockedWithSubtract() - GameClock::Now()); }
