#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/progress/progress.h"

class AbstractEquipment;

/// The inventory: every bomb, drone, gadget, turret and ram that the player owns. Cars refer to items by inventory id, which is never
/// reused.
class Progress::Equipments : public Tracked {
public:
    struct EquipmentData : Tracked {
        int VisualizeTier() const;
        /// The item's configuration row, or null.
        AbstractEquipment* Config() const;

        int progressElemID = 0, configElemID = 0, tier = 1;
        bool isNew = false;
        EquipmentType type{};
        FIELDS(progressElemID, configElemID, tier, isNew, type)
    };
    using Item = std::shared_ptr<EquipmentData>;
    using Items = std::vector<Item>;

    Item Add(Item item);
    Item Add(EquipmentType type, int id, int tier = 1);
    /// Adds the item unless the player already has one, at any tier. Returns whether it was added.
    bool TryAddUnique(const Item& item);
    bool TryAddUnique(EquipmentType type, int id);
    /// The caller has to empty the slots that hold the item.
    void Remove(const Item& item) { std::erase(_elems, item); }
    void UnSetMarkerNewFromAllByEquipmentType(EquipmentType type);

    bool IsExist(int progressElemId) const { return GetElemBy(progressElemId) != nullptr; }
    bool IsExist(EquipmentType type, int configElemID) const { return GetElemBy(type, configElemID) != nullptr; }
    Item GetElemBy(int progressElemId) const;
    Item GetElemBy(EquipmentType type, int configElemID) const;
    const Items& GetAllElems() const { return _elems; }
    Items GetElemsBy(EquipmentType type) const;
    Items GetElemsBy(EquipmentType type, int configElemId) const;
    Items GetElemsBy(EquipmentType type, int configElemId, int tier) const;

    static Items FilterBy(Items items, const std::vector<EquipmentType>& types);
    static Items FilterBy(Items items, EquipmentType type) { return FilterBy(std::move(items), std::vector{type}); }
    static Items FilterByIsUnEquippedToCars(Items items);

    static Event<EquipmentData&>& onAdded();

    int _maxId = 0; ///< the next item's id
    Items _elems;
    FIELDS(_maxId, _elems)
};

/// Equipment in the format of older versions. Moved into the inventory at start-up.
struct Progress::AbstractGadget : Tracked {
    bool IsShowedMarkerNewHighLight = false;
    int ID = 0, CurrentLevel = 0;
    bool IsPlayedAnimUnlocked = false, Buyed = false, Locked = true, ContetUnlocked_Showed = false;
    FIELDS(IsShowedMarkerNewHighLight, ID, CurrentLevel, IsPlayedAnimUnlocked, Buyed, Locked, ContetUnlocked_Showed)
};
class Progress::Bombs : public Tracked {
public:
    struct Bomb : AbstractGadget {
        FIELDS_OF(AbstractGadget)
    };
    std::vector<std::shared_ptr<Bomb>> List;
    FIELDS(List)
};
class Progress::Drones : public Tracked {
public:
    struct Dron : AbstractGadget {
        FIELDS_OF(AbstractGadget)
    };
    std::vector<std::shared_ptr<Dron>> List;
    FIELDS(List)
};
class Progress::Gadgets : public Tracked {
public:
    struct Gadget : AbstractGadget {
        int Section = 0; ///< 0 ram, 1 turret, 2 gadget
        FIELDS_OF(AbstractGadget, Section)
    };
    std::vector<std::shared_ptr<Gadget>> List;
    FIELDS(List)
};
