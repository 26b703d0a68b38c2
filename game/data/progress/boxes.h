#pragma once

#include "game/data/config/gift_boxes.h"
#include "game/data/progress/progress.h"

struct Progress::GiftBox : Tracked {
    int progressId = 0; ///< from 1, never reused
    GiftBoxesConfig::GiftBox::GiftBox_Type type{};
    FIELDS(progressId, type)
};

/// The gift boxes that the player has not opened yet.
class Progress::IdentifiedGiftBoxesManeger : public Tracked {
public:
    void Add(GiftBoxesConfig::GiftBox::GiftBox_Type type);
    std::shared_ptr<GiftBox> FindById(int id) const {
        return FindRecord(giftBoxes, [&](const GiftBox& box) { return box.progressId == id; });
    }
    void RemoveById(int boxId);

    int maxId = 0;
    GiftBoxes giftBoxes;
    Event<int> onAddedBox;
    Event<> onRemovedBox;
    FIELDS(maxId, giftBoxes)
};

/// A slot that unlocks one gift box at a time. Unlocking takes a while; a key, rewarded ads or the VIP status shorten it.
struct Progress::SlotBoxUnlocking : Tracked {
    static constexpr int UNDEFINE_BOX_ID = -1;
    CLASS_ENUM(State, LockedSlot, WaitForBox, UnlockingBox = 3, UnlockedBox)

    /// Returns how many seconds such a box would take to unlock if it were inserted now.
    static double SecondsToUnlock(const GiftBoxesConfig::GiftBox& box);

    void UnlockSlot();
    /// Inserts a box and starts its timer. Returns false unless the slot is unlocked and empty, and the box is in no slot yet.
    bool InsertBox(int boxId);
    /// Unlocks the box when its time is up. If `needCheckNotifi` is set, first reschedules its notification.
    void CheckUnlocking(bool needCheckNotifi);
    /// Reschedules the notification that the box is ready.
    void RenewNotification();
    void UnlockBox(bool withAKey);
    void ExtractBox();

    State CurrentState() const;
    bool IsExistBox() const { return containsBoxId != UNDEFINE_BOX_ID; }
    GiftBoxesConfig::GiftBox::GiftBox_Type ContainsBoxType() const;
    /// The configuration of the slot's box. Null when the slot is empty, or when another saved game has been loaded meanwhile.
    const GiftBoxesConfig::GiftBox* ContainedBox() const;
    Keys KeyTypeForUnlockBox() const;
    DateTime EndTimeToUnlockedWithSubtract() const { return endTimeToUnlocked.AddSeconds(-substractSecondToUnlocked); }
    /// From 0 to 1; above 1 when the time is up.
    double ProgressUnlockingNormalized() const;
    std::string TimeLeft() const;

    bool isUnlocked = false;
    int progressId = 0;
    bool isUnlockedBox = false, isBoxUnlockedWithAKey = false;
    int containsBoxId = UNDEFINE_BOX_ID;
    DateTime endTimeToUnlocked, startTimeToUnlocking;
    int substractSecondToUnlocked = 0;
    int idNotifications = 0; ///< 0: no notification
    Event<> onUnlockedSlot, onExtractedBox;
    Event<int> onInsertedBox, onUnlockedBox;
    FIELDS(isUnlocked, progressId, isUnlockedBox, isBoxUnlockedWithAKey, containsBoxId, endTimeToUnlocked, startTimeToUnlocking,
           substractSecondToUnlocked, idNotifications)

private:
    int NotificationChannel() const { return progressId + 10; }
};

class Progress::SlotsBoxUnlockingManager : public Tracked {
public:
    void Add(int id);
    bool IsExist(int id) const { return FindById(id) != nullptr; }
    std::shared_ptr<SlotBoxUnlocking> FindById(int id) const {
        return FindRecord(slots, [&](const SlotBoxUnlocking& slot) { return slot.progressId == id; });
    }
    /// Returns the slots that the player can see, without those marked as coming soon. Also unlocks those for which the player has
    /// enough stars.
    std::vector<std::shared_ptr<SlotBoxUnlocking>> Offered();
    std::shared_ptr<SlotBoxUnlocking> FindFree() const {
        return FindRecord(slots, [](const SlotBoxUnlocking& slot) { return slot.isUnlocked && !slot.IsExistBox(); });
    }

    std::vector<std::shared_ptr<SlotBoxUnlocking>> slots;
    FIELDS(slots)
};
