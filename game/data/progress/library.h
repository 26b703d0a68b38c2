#pragma once

#include "game/data/config/library.h"
#include "game/data/progress/equipments.h"

/// An entry of the encyclopedia: how often the player has killed the enemy, or how many of the item they own.
struct Progress::ItemProgress : Tracked {
    bool isUnlocked(int countUnlock) const { return countKillsOrHaveItem >= countUnlock; }
    bool isUnlockedAndNotGetReward(int countUnlock) const { return isUnlocked(countUnlock) && !isRewardTaked; }

    int id = 0;
    bool isRewardTaked = false;
    int countKillsOrHaveItem = 0;
    FIELDS(id, isRewardTaked, countKillsOrHaveItem)
};

class Progress::LibraryProgress : public Tracked {
public:
    using Kind = ConfigLibrary::Kind;
    using Items = std::vector<std::shared_ptr<ItemProgress>>;

    void AddEnemy(int idEnemy);
    void AddEquipment(const Equipments::EquipmentData& data);
    std::shared_ptr<ItemProgress> GetItemFromTypeAndId(Kind type, int id);
    static std::shared_ptr<ItemProgress> FinditemForId(const Items& items, int id) {
        return FindRecord(items, [&](const ItemProgress& item) { return item.id == id; });
    }
    /// Whether any entry has a reward that hasn't been taken yet.
    bool IsHaveNottakenElement();
    bool CheckList(const Items& items, Kind type) const;
    Items& ItemsOf(Kind type);
    /// Adds missing entries and removes unknown ones, according to the table of enemies. `CheackItemsEquipment` does the same for
    /// equipment.
    void CheackItemsEnemy();
    void CheackItemsEquipment(EquipmentType type);
    void CheatsAddAll();

    Items itemsEnemy, itemsGadjets, itemsDrons, itemsBombs, itemsTurrets, itemsRams;
    FIELDS(itemsEnemy, itemsGadjets, itemsDrons, itemsBombs, itemsTurrets, itemsRams)
};
