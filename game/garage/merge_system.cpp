#include "game/garage/merge_system.h"

#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/equipment.h"
#include "game/data/garage_transactions.h"
#include "game/data/progress/game_section.h"

using Item = MergeSystem::Item;

bool MergeSystem::TryAddElemToMerge(const Item& item) {
    const int free = IndexOf(nullptr);
    if (free < 0 || _outputElem || IndexOf(item) >= 0) return false;
    if (!GarageTransactions::PriceOfMerge(*item)) {
        onCanNotAddBecauseMaxTier(item);
        return false;
    }
    const Item base = BaseElemToMerge();
    if (base && EquipmentModel(*base) != EquipmentModel(*item)) return false;
    _elemsToMerge[size_t(free)] = item;
    onChanged();
    return true;
}

void MergeSystem::RemoveElemToMerge(size_t slot) {
    if (!std::exchange(_elemsToMerge.at(slot), nullptr)) return;
    onChanged();
}

bool MergeSystem::TryMerge() {
    if (!IsAllSlotsAreFull()) return false;
    std::array<int, CountSlots> ids;
    std::ranges::transform(_elemsToMerge, ids.begin(), [](const Item& item) { return item->progressElemID; });
    const Item made = GarageTransactions::Merge(ids);
    if (!made) return false;
    _elemsToMerge = {};
    _outputElem = made;
    onChanged();
    ServiceHooks::Get().onWeeklyAction(Contracts::WeeklyMissions_Manager::Type::MergeItems, 1);
    return true;
}

void MergeSystem::DoReset() {
    _elemsToMerge = {};
    _outputElem = nullptr;
    onChanged();
}

int MergeSystem::IndexOf(const Item& item) const {
    const auto found = std::ranges::find(_elemsToMerge, item);
    return found == _elemsToMerge.end() ? -1 : int(found - _elemsToMerge.begin());
}

Item MergeSystem::BaseElemToMerge() const {
    const auto found = std::ranges::find_if(_elemsToMerge, [](const Item& item) { return item != nullptr; });
    return found == _elemsToMerge.end() ? nullptr : *found;
}

EquipmentModel MergeSystem::GetExpectedItem() const {
    const Item base = BaseElemToMerge();
    return {base->type, base->configElemID, base->tier + 1};
}

const PricesForMerge* MergeSystem::Price() const {
    const Item base = BaseElemToMerge();
    return base ? GarageTransactions::PriceOfMerge(*base) : nullptr;
}
bool MergeSystem::IsEnoughResources() const {
    const auto* price = Price();
    return price && Progress::game().IsEnough(*price);
}
