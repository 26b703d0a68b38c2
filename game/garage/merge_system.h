#pragma once

#include "game/ui/equipment_views.h"

#include <array>

struct PricesForMerge;

/// Three slots for identical items, which merge into one of the next tier.
class MergeSystem : public Tracked {
public:
    using Item = Progress::Equipments::Item;
    static constexpr size_t CountSlots = 3;

    Event<> onChanged; ///< the content of the slots has changed
    Event<const Item&> onCanNotAddBecauseMaxTier;

    /// Puts an item into the first free slot. Returns false if the item doesn't match the others, is already in a slot or has the top
    /// tier, or if no slot is free.
    bool TryAddElemToMerge(const Item& item);
    void RemoveElemToMerge(size_t slot);
    /// Pays and merges. The result belongs to the player immediately. Returns false if something is missing, or if the last result
    /// hasn't been taken yet.
    bool TryMerge();
    /// Empties all slots, and clears the result of a merge.
    void DoReset();

    const std::array<Item, CountSlots>& ElemsToMerge() const { return _elemsToMerge; }
    /// Returns the slot of an item, or -1.
    int IndexOf(const Item& item) const;
    int CountInsertedElemsToMerge() const { return int(CountSlots - size_t(std::ranges::count(_elemsToMerge, nullptr))); }
    bool IsAllSlotsAreFull() const { return CountInsertedElemsToMerge() == int(CountSlots); }
    /// The item that all others have to match, or null.
    Item BaseElemToMerge() const;
    /// Returns the expected result of the merge. Needs an item in a slot.
    EquipmentModel GetExpectedItem() const;
    /// Null while all slots are empty.
    const PricesForMerge* Price() const;
    bool IsEnoughResources() const;
    const Item& OutputElem() const { return _outputElem; }

private:
    std::array<Item, CountSlots> _elemsToMerge;
    Item _outputElem;
};
