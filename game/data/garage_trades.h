#pragma once

#include "game/data/progress/cars.h"
#include "game/data/progress/trade.h"

struct PricesForMerge;

/// What the player does with cars and equipment, without a screen. Each either does all of it or nothing.
namespace GarageTrades {
using Item = Progress::Equipments::Item;

/// Pays for the car's next step and takes it: with cards, where both would do. `step` is the one that the player saw
/// (`CurrentIndexLevelUpgrade`); refused when the car stands elsewhere by now.
Trade::Result Upgrade(int carId, int step);

/// What it costs to merge three such items; null when there is no tier above theirs.
const PricesForMerge* PriceOfMerge(const Progress::Equipments::EquipmentData& item);

/// Three different items that are equal become one of the next tier, for its price. They leave the cars that carry them. Null when
/// they don't fit together, are at the top or the price isn't covered. The weekly mission is counted by whoever shows it.
Item Merge(const std::array<int, 3>& itemIds);

/// Such a gadget is on the car already, which never carries two of a kind.
bool HasTwin(const Progress::Cars::Car& car, const Progress::Equipments::EquipmentData& item);

/// Whether an item may lie in that slot of its kind: a gadget only in the place of its twin, if there is one.
bool Fits(const Progress::Cars::Car& car, int slotId, const Progress::Equipments::EquipmentData& item);

/// Where an item goes when the player wants it on a car.
struct Place {
    enum class Kind {
        None, ///< no slot for it is open
        Free,
        Swap,   ///< what lies there gives way: a twin, or what fills the only open slot
        Choose, ///< all are filled: the player says which
    };
    Kind kind = Kind::None;
    int slotId = -1;
};
Place FindPlace(const Progress::Cars::Car& car, const Progress::Equipments::EquipmentData& item);

/// Puts an item into an open slot of its kind. It leaves the place that it had, and what lay in the slot goes back to the
/// inventory, or there if that was on the same car. False, and nothing changed, when it can't lie there.
bool Equip(int carId, int slotId, int itemId);
}
