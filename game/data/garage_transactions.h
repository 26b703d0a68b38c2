#pragma once

#include "game/data/progress/cars.h"
#include "game/data/progress/transaction.h"

struct PricesForMerge;

/// Player actions on cars and equipment, independent of any screen. Each either succeeds completely or changes nothing.
namespace GarageTransactions {
using Item = Progress::Equipments::Item;

/// Makes this the car that the player drives. If it has no bomb, it gets the one of the car driven before.
void SelectCar(int carId);

/// Buys the car's next upgrade, with cards if both cards and resources would do. `step` is the upgrade level that the player saw
/// (`CurrentIndexLevelUpgrade`); refused when the car's level has changed since.
Transaction::Result Upgrade(int carId, int step);

/// Price of merging three of these items. Null when they already have the highest tier.
const PricesForMerge* PriceOfMerge(const Progress::Equipments::EquipmentData& item);

/// Merges three identical items into one of the next tier, for its price, and takes them off all cars. Returns null if they aren't
/// identical or already have the highest tier, or if the player can't pay. The caller has to count the merge for the weekly mission.
Item Merge(const std::array<int, 3>& itemIds);

/// Whether the car already carries the same gadget. No car can carry a gadget twice.
bool HasSameGadget(const Progress::Cars::Car& car, const Progress::Equipments::EquipmentData& item);

/// Whether the item may go into the slot `slotId` of its kind. No car can carry a gadget twice, so a second copy fits only into the
/// slot of the first.
bool Fits(const Progress::Cars::Car& car, int slotId, const Progress::Equipments::EquipmentData& item);

/// The slot for an item that the player wants on a car.
struct Placement {
    enum class Kind {
        None, ///< no slot for the item is unlocked
        Free,
        Swap,   ///< replaces the same gadget, or the item in the only unlocked slot
        Choose, ///< all slots are full: the player has to choose
    };
    Kind kind = Kind::None;
    int slotId = -1;
};
Placement FindPlacement(const Progress::Cars::Car& car, const Progress::Equipments::EquipmentData& item);

/// Moves an item into an unlocked slot of its kind. The slot's old item goes back to the inventory, or into the new item's former slot
/// if that is on the same car. Returns false and changes nothing when the item doesn't fit.
bool Equip(int carId, int slotId, int itemId);
}
