#include "game/data/garage_transactions.h"

#include "game/contracts/items.h"
#include "game/data/car_info_model.h"
#include "game/data/config/equipment.h"
#include "game/data/config/tiers.h"
#include "game/data/progress/game_section.h"

#include <set>

namespace {
using Slots = Progress::Cars::Slots;

void TakeOffAllCars(const Progress::Equipments::EquipmentData& item) {
    for (const auto& car : Progress::cars().List)
        while (car->IsEquipped(item)) car->UnEquip(item);
}

/// Finds the slot that already holds the same gadget. Null for other equipment, of which a car may carry two.
std::shared_ptr<Progress::Cars::Car::SlotData> SlotWithSameGadget(const Progress::Cars::Car& car, const Progress::Equipments::EquipmentData& item) {
    return item.type == EquipmentType::Gadget ? Progress::Cars::FindUsedSlotByConfigId(car.GetSlotsBy(item.type), item.configElemID) : nullptr;
}
}

void GarageTransactions::SelectCar(int carId) {
    const Transaction transaction;
    const auto before = Progress::cars().GetCurrentCar();
    Progress::game().CurrentCarId = carId;
    if (Progress::cars().ReturnCar(carId)->IsEquipped(EquipmentType::Bomb)) return;
    for (const auto& slot : before->GetSlotsBy(EquipmentType::Bomb)) Equip(carId, slot->slotID, slot->progressElemID);
}

Transaction::Result GarageTransactions::Upgrade(int carId, int step) {
    const CarInfoModel model(carId);
    if (model.CurrentIndexLevelUpgrade() != step || model.IsMaxUpgraded()) return Transaction::Result::Refused;
    const auto payment = model.UpgradeButtonType();
    if (payment == CarInfoModel::UpgradeButtons::UpgradeDeActive) return Transaction::Result::CantPay;

    const Transaction transaction;
    auto& car = model.ProgressCar();
    if (payment == CarInfoModel::UpgradeButtons::UpgradeByResources) Progress::game().SubstractResources(model.NeedResourcesToUpgrade());
    else {
        car.UpgradeCards_Count -= car.GetCardPriceUpgrade();
        ++car.UpgradeCards_Level;
    }
    car.Upgrade();
    return Transaction::Result::Done;
}

const PricesForMerge* GarageTransactions::PriceOfMerge(const Progress::Equipments::EquipmentData& item) {
    const auto* config = item.Config();
    const int next = item.tier + 1;
    if (!config || item.VisualizeTier() >= TiersConfig::Instance().MaxTier() || next > config->GetMaxTier()) return nullptr;
    return &config->GetAbstractUpgradeByTier(next).priceForMerge;
}

GarageTransactions::Item GarageTransactions::Merge(const std::array<int, 3>& itemIds) {
    auto& inventory = Progress::equipments();
    std::set<Item> items;
    for (const int id : itemIds) items.insert(inventory.GetElemBy(id));
    const Item first = *items.begin();
    if (items.size() < itemIds.size() || items.contains(nullptr)) return nullptr;
    const auto isEqual = [&](const Item& item) {
        return item->type == first->type && item->configElemID == first->configElemID && item->tier == first->tier;
    };
    const PricesForMerge* price = PriceOfMerge(*first);
    if (!price || !Progress::game().IsEnough(*price) || !std::ranges::all_of(items, isEqual)) return nullptr;

    const Transaction transaction;
    Progress::game().SubstractResources(*price);
    for (const Item& item : items) {
        TakeOffAllCars(*item);
        inventory.Remove(item);
    }
    return inventory.Add(first->type, first->configElemID, first->tier + 1);
}

bool GarageTransactions::HasSameGadget(const Progress::Cars::Car& car, const Progress::Equipments::EquipmentData& item) {
    return item.type == EquipmentType::Gadget && car.IsEquippedConfigId(item);
}

bool GarageTransactions::Fits(const Progress::Cars::Car& car, int slotId, const Progress::Equipments::EquipmentData& item) {
    const auto twin = SlotWithSameGadget(car, item);
    return !twin || twin->slotID == slotId || twin->progressElemID == item.progressElemID;
}

GarageTransactions::Placement GarageTransactions::FindPlacement(const Progress::Cars::Car& car, const Progress::Equipments::EquipmentData& item) {
    const Slots open = Progress::Cars::FilterByUnlocked(car.GetSlotsBy(item.type));
    if (open.empty()) return {};
    if (const auto twin = SlotWithSameGadget(car, item)) return {Placement::Kind::Swap, twin->slotID};
    if (const auto free = Progress::Cars::FindFreeSlot(open)) return {Placement::Kind::Free, free->slotID};
    if (open.size() > 1) return {Placement::Kind::Choose};
    return {Placement::Kind::Swap, open.front()->slotID};
}

bool GarageTransactions::Equip(int carId, int slotId, int itemId) {
    const auto car = Progress::cars().ReturnCar(carId);
    const Item item = Progress::equipments().GetElemBy(itemId);
    const auto slot = car && item && item->type != EquipmentType::None ? car->GetSlotBy(item->type, slotId) : nullptr;
    if (!slot || !slot->isUnlocked || !Fits(*car, slotId, *item)) return false;
    const int other = slot->progressElemID;
    const auto before = FindRecord(car->GetSlotsBy(item->type), [itemId](const auto& each) { return each.progressElemID == itemId; });
    TakeOffAllCars(*item);
    if (before) before->Equip(other); // the two items swap slots
    slot->Equip(itemId);
    return true;
}
