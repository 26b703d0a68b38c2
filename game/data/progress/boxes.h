#pragma once

#include "game/data/config/gift_boxes.h"
#include "game/data/progress/progress.h"

struct Progress::GiftBox : Tracked {
    int progressId = 0; ///< from 1, never used again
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

/// A place in which one box at a time is unlocked. Boxes don't open at once: a timer runs, or a key, videos or the VIP status cut
/// it short.
struct Progress::SlotBoxUnlocking : Tracked {
    static constexpr int UNDEFINE_BOX_ID = -1;
    CLASS_ENUM(State, LockedSlot, WaitForBox, UnlockingBox = 3, UnlockedBox)

    /// How long such a box would take if it were put in now.
    static double SecondsToUnlock(const GiftBoxesConfig::GiftBox& box);

    void UnlockSlot();
    /// Starts its time. False unless the slot is open and empty, and the box lies in none.
    bool InsertBox(int boxId);
    /// Opens the box when its time is up. Asks for a new notification before, if that has changed.
    void CheckUnlocking(bool needCheckNotifi);
    /// The phone says when the box will be ready, as things stand now.
    void RenewNotification();
    void UnlockBox(bool withAKey);
    void ExtractBox();

    State CurrentState() const;
    bool IsExistBox() const { return containsBoxId != UNDEFINE_BOX_ID; }
    GiftBoxesConfig::GiftBox::GiftBox_Type ContainsBoxType() const;
    /// The row of its box; null when it has none, and when another saved game was loaded meanwhile.
    const GiftBoxesConfig::GiftBox* ContainedBox() const;
    Keys KeyTypeForUnlockBox() const;
    DateTime EndTimeToUnlockedWithSubtract() const { return endTimeToUnlocked.AddSeconds(-substractSecondToUnlocked); }
    /// From 0; passes 1 when the time is up.
    double ProgressUnlockingNormalized() const;
    std::string TimeLeft() const;

    bool isUnlocked = false;
    int progressId = 0;
    bool isUnlockedBox = false, isBoxUnlockedWithAKey = false;
    int containsBoxId = UNDEFINE_BOX_ID;
    DateTime endTimeToUnlocked, startTimeToUnlocking;
    int substractSecondToUnlocked = 0;
    int idNotifications = 0; ///< 0 is none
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
    /// Those that the player is shown: the others come later. What his stars open is open by then.
    std::vector<std::shared_ptr<SlotBoxUnlocking>> Offered();
    std::shared_ptr<SlotBoxUnlocking> FindFree() const {
        return FindRecord(slots, [](const SlotBoxUnlocking& slot) { return slot.isUnlocked && !slot.IsExistBox(); });
    }

    std::vector<std::shared_ptr<SlotBoxUnlocking>> slots;
    FIELDS(slots)
};
