#include "game/data/progress/cars.h"

#include "engine/core/log.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/cars.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/transaction.h"
#include "game/foundation/custom_extensions.h"

using Garage = Progress::Cars;
using Car = Garage::Car;

namespace {
constexpr std::array Kinds = {EquipmentType::Bomb, EquipmentType::Drone, EquipmentType::Gadget, EquipmentType::Turret, EquipmentType::Ram};

template<class Test> Garage::CarList Filter(Garage::CarList cars, Test&& test) {
    std::erase_if(cars, [&](const auto& car) { return !test(*car); });
    return cars;
}
}

void Car::Upgrade() {
    const auto* ladder = CarsUpgrades::Instance().GetCarUpgrades(ID);
    if (!ladder || ActiveLevel_Upgrade < 0 || ActiveLevel_Upgrade >= int(ladder->Upgrades.size())) return;
    const Transaction transaction;
    const auto& step = ladder->Upgrades[size_t(ActiveLevel_Upgrade++)];
    if (const auto* data = CarsData::Instance().GetCarData(ID))
        Transaction::AfterCommit([name = ToLower(data->ShortName()), level = ActiveLevel_Upgrade] {
            ServiceHooks::Get().onStatistics("car_upgrade_" + name, name, Format("lvl_{}", level));
        });
    using Kind = CarsUpgrades::Type;
    using Box = Contracts::GiftBoxesConfig::GiftBox_Type;
    for (const Kind type : step.List) {
        switch (type) {
        case Kind::none: break;
        case Kind::HP: ++HP_Level; break;
        case Kind::DamageEat: ++DamageEat_Level; break;
        case Kind::Speed: ++Speed_Level; break;
        case Kind::Turbo: ++Turbo_Level; break;
        case Kind::Turn: ++Turn_Level; break;
        case Kind::Stabilize: ++Stabilize_Level; break;
        case Kind::GadgetSlotUnlock: UnlockNextSlot(EquipmentType::Gadget); break;
        case Kind::RamSlotUnlock: UnlockNextSlot(EquipmentType::Ram); break;
        case Kind::TurretSlotUnlock: UnlockNextSlot(EquipmentType::Turret); break;
        case Kind::DronSlotUnlock: UnlockNextSlot(EquipmentType::Drone); break;
        case Kind::BombSlotUnlock: UnlockNextSlot(EquipmentType::Bomb); break;
        case Kind::GiftBox_Golden: identifiedGiftBoxesManager().Add(Box::Golden); break;
        case Kind::GiftBox_Silver: identifiedGiftBoxesManager().Add(Box::Silver); break;
        case Kind::GiftBox_Basic: identifiedGiftBoxesManager().Add(Box::Basic); break;
        case Kind::GiftBox_Platinum: identifiedGiftBoxesManager().Add(Box::Platinum); break;
        case Kind::GiftBox_Big: identifiedGiftBoxesManager().Add(Box::Big); break;
        }
    }
    EventsDeficitSurplusManager::OnUpgradeCar(ID);
    Transaction::AfterCommit([] { ServiceHooks::Get().onCarUpgraded(); });
    Transaction::AfterCommit(*this, [this] { onUpgraded(ID); });
}

void Car::UnlockNextSlot(EquipmentType type) {
    const Slots& slots = GetSlotsBy(type);
    const auto locked = std::ranges::find_if(slots, [](const auto& slot) { return !slot->isUnlocked; });
    if (locked == slots.end()) return;
    (*locked)->isUnlocked = true;
    Transaction::AfterCommit([id = ID, type, index = int(locked - slots.begin())] { ServiceHooks::Get().onSlotUnlocked(id, type, index); });
}

Garage::Slots& Car::GetSlotsBy(EquipmentType type) {
    switch (type) {
    case EquipmentType::Bomb: return bombsSlots;
    case EquipmentType::Drone: return dronesSlots;
    case EquipmentType::Gadget: return gadgetsSlots;
    case EquipmentType::Turret: return turretsSlots;
    case EquipmentType::Ram: return ramsSlots;
    case EquipmentType::None: break;
    }
    throw std::invalid_argument("Undefined type");
}
std::shared_ptr<Car::SlotData> Car::GetSlotBy(EquipmentType type, int slotId) const {
    return FindRecord(GetSlotsBy(type), [&](const SlotData& slot) { return slot.slotID == slotId; });
}
std::vector<std::pair<EquipmentType, std::shared_ptr<Car::SlotData>>> Car::GetAllSlots() const {
    std::vector<std::pair<EquipmentType, std::shared_ptr<SlotData>>> all;
    for (const EquipmentType type : Kinds)
        for (const auto& slot : GetSlotsBy(type)) all.emplace_back(type, slot);
    return all;
}
void Car::UnEquip(const Equipments::EquipmentData& item) {
    for (const auto& slot : GetSlotsBy(item.type)) {
        if (slot->progressElemID != item.progressElemID) continue;
        slot->UnEquip();
        return;
    }
}
bool Car::IsEquipped(const Equipments::EquipmentData& item) const {
    return item.type != EquipmentType::None &&
           std::ranges::any_of(GetSlotsBy(item.type), [&](const auto& slot) { return slot->progressElemID == item.progressElemID; });
}
bool Car::IsEquipped(EquipmentType type) const {
    return std::ranges::any_of(GetSlotsBy(type), [](const auto& slot) { return slot->IsBusy(); });
}
bool Car::IsEquippedConfigId(const Equipments::EquipmentData& item) const {
    return FindUsedSlotByConfigId(GetSlotsBy(item.type), item.configElemID) != nullptr;
}

std::shared_ptr<Car> Garage::ReturnCar(int id) {
    if (auto found = FindRecord(List, [&](const Car& car) { return car.ID == id; })) return found;
    const bool isKnown = FindRow(CarsData::Instance().Cars, [&](const CarsData::Car& car) { return car.ID == id; }) != nullptr;
    if (!isKnown) {
        Log::Error("Error! GetCarInfo id {}", id);
        return nullptr;
    }
    List.push_back(std::make_shared<Car>());
    List.back()->ID = id;
    return List.back();
}
std::shared_ptr<Car> Garage::GetCurrentCar() { return ReturnCar(game().CurrentCarId); }

std::vector<int> Garage::GetIdsBuyedCar() const {
    std::vector<int> ids;
    for (const auto& car : List)
        if (car->Buyed) ids.push_back(car->ID);
    return ids;
}
bool Garage::IsBuyedCarFromId(int id) const {
    const auto car = FindRecord(List, [&](const Car& each) { return each.ID == id; });
    return car && car->Buyed;
}
Garage::CarList Garage::GetNotBayedCars() const {
    return Filter(List, [](const Car& car) { return !car.Buyed; });
}
bool Garage::IsWasUpgradedAnyCars() const {
    return std::ranges::any_of(List, [](const auto& car) { return car->IsWasUpgraded(); });
}
bool Garage::IsWasUpgradedAnyCarsByCards() const {
    return std::ranges::any_of(List, [](const auto& car) { return car->IsWasUpgradedByCards(); });
}
std::shared_ptr<Car> Garage::FindCarEquippedEquipment(const Equipments::EquipmentData& item) const {
    return FindRecord(List, [&](const Car& car) { return car.IsEquipped(item); });
}

Garage::CarList Garage::SortByDecendingBuyed(CarList cars, bool buyed) {
    std::ranges::stable_partition(cars, [&](const auto& car) { return car->Buyed == buyed; });
    return cars;
}

std::shared_ptr<Car::SlotData> Garage::FindFreeSlot(const Slots& slots) {
    return FindRecord(slots, [](const Car::SlotData& slot) { return !slot.IsBusy(); });
}
std::shared_ptr<Car::SlotData> Garage::FindUsedSlotByConfigId(const Slots& slots, int configId) {
    return FindRecord(slots, [&](const Car::SlotData& slot) {
        const auto item = slot.IsBusy() ? equipments().GetElemBy(slot.progressElemID) : nullptr;
        return item && item->configElemID == configId;
    });
}
Garage::Slots Garage::FilterByUnlocked(Slots slots) {
    std::erase_if(slots, [](const auto& slot) { return !slot->isUnlocked; });
    return slots;
}
