#pragma once

#include "game/ui/equipment_views.h"

#include <array>

struct PricesForMerge;

/// Three places for equal items, which together become one of the next tier.
class MergeSystem : public Tracked {
public:
    using Item = Progress::Equipments::Item;
    static constexpr size_t CountSlots = 3;

    Event<> onChanged; ///< of what lies there
    Event<const Item&> onCanNotAddBecauseMaxTier;

    /// Into the first free place. False when it is no match for what lies there, lies there itself, or nothing more fits.
    bool TryAddElemToMerge(const Item& item);
    void RemoveElemToMerge(size_t slot);
    /// Pays and merges; what comes of it is the player's at once. False when something is lacking, or when he has still to take
    /// what came of the last merge.
    bool TryMerge();
    /// Takes all out, and what came of a merge as well.
    void DoReset();

    const std::array<Item, CountSlots>& ElemsToMerge() const { return _elemsToMerge; }
    /// Where it lies, or -1.
    int IndexOf(const Item& item) const;
    int CountInsertedElemsToMerge() const { return int(CountSlots - size_t(std::ranges::count(_elemsToMerge, nullptr))); }
    bool IsAllSlotsAreFull() const { return CountInsertedElemsToMerge() == int(CountSlots); }
    /// What all others have to equal, or null.
    Item BaseElemToMerge() const;
    /// What would come of it. Only with something in place.
    EquipmentModel GetExpectedItem() const;
    /// Null while nothing lies there.
    const PricesForMerge* Price() const;
    bool IsEnoughResources() const;
    const Item& OutputElem() const { return _outputElem; }

private:
    std::array<Item, CountSlots> _elemsToMerge;
    Item _outputElem;
};
