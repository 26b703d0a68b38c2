#include "game/data/config/cars.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/contracts/items.h"
#include "game/data/config/equipment.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/multy_enums.h"

ENUM_TYPE(Cars, "Cars")

const std::array<ResourcesType, 5>& Prices::ResourcesTypes = PricesForMerge::ResourcesTypes;

int& Prices::At(ResourcesType type) {
    switch (type) {
    case ResourcesType::Ruby: return Ruby;
    case ResourcesType::Alloy: return Alloy;
    case ResourcesType::Chem: return Chems;
    case ResourcesType::Electronic: return Electronics;
    case ResourcesType::Energycell: return Energycell;
    }
    throw std::invalid_argument("Undefined type ResourcesType " + EnumName(type));
}

std::string CarsData::Car::ShortName() const {
    if (type != ::Cars::MR_DONUT) return Name;
    std::string name = Name;
    for (size_t at; (at = name.find("MR")) != std::string::npos;) name.erase(at, 2);
    return std::string(Trim(name));
}

std::vector<CarsData::CarUnlockType> CarsData::Car::UnlockTypes() const {
    std::vector<CarUnlockType> types;
    for (const UnlockData& unlock : unlocks) types.push_back(unlock.type);
    return types;
}
bool CarsData::Car::IsUnlockedBy(CarUnlockType unlock) const {
    return std::ranges::any_of(unlocks, [&](const UnlockData& each) { return each.type == unlock; });
}

CarsData::Car* CarsData::GetCarData(int id) {
    Car* found = FindRow(Cars, [&](const Car& car) { return car.ID == id; });
    if (!found) Log::Error("ERROR! GetCarData! ID is wrong! {}", id);
    return found;
}
CarsData::Car* CarsData::GetCarData(::Cars carType) {
    return FindRow(Cars, [&](const Car& car) { return car.type == carType; });
}

float CarStatsModel::GetStatBy(CarStats stat) const {
    switch (stat) {
    case CarStats::Health: return hp;
    case CarStats::Turbo: return turbo;
    case CarStats::Handling: return speed;
    case CarStats::EatDamage: return damageEat;
    }
    throw std::invalid_argument("Undefine Car stat type");
}

CarStatsModel CarsData::GetCarStatsModelBy(int id, int level) {
    const CarsUpgrades::Car* ladder = CarsUpgrades::Instance().GetCarUpgrades(id);
    const Car* car = GetCarData(id);
    if (!ladder || !car) return {};
    const auto at = [&](const std::vector<float>& curve, CarsUpgrades::Type type) {
        return curve.at(size_t(ladder->GetCountUpgradesBy(level, type)));
    };
    using Type = CarsUpgrades::Type;
    return {at(car->HP, Type::HP), at(car->Turbo, Type::Turbo), at(car->Speed, Type::Speed), at(car->DamageEat, Type::DamageEat)};
}

CarStatsModel CarsData::GetMaxCarStatsModelForAllCars() {
    CarStatsModel best;
    for (const Car& car : Cars) {
        const CarStatsModel stats = GetCarStatsModelBy(car.ID, CarsUpgrades::Instance().GetMaxLevelUpgrade(car.ID));
        if (&car == &Cars.front()) best = stats;
        best = {std::max(best.hp, stats.hp), std::min(best.turbo, stats.turbo), std::max(best.speed, stats.speed),
                std::max(best.damageEat, stats.damageEat)};
    }
    return best;
}

bool CarsData::IsInvertedUpgradeStatValue(CarStats stat) { return stat == CarStats::Turbo; }
CarsData::Car* CarsData::GetCarUnlockedByKillBoss(int pack, int level) {
    return FindRow(Cars, [&](const Car& car) {
        return car.IsUnlockedBy(CarUnlockType::ByMap) && car.CarLockedOn_PackIndex == pack && car.CarLockedOn_LevelIndex == level;
    });
}

std::vector<CarsData::Car*> CarsData::FilterCarsCardUpgCanDropFromBox(std::vector<Car*> cars) {
    std::erase_if(cars, [](const Car* car) { return !car->CardUpg_CanDropFromBox; });
    return cars;
}
std::vector<CarsData::Car*> CarsData::FilterCanDropCards(std::vector<Car*> cars) {
    std::erase_if(cars, [](const Car* car) { return !PredictCanDropCard(*car); });
    return cars;
}
bool CarsData::PredictCanDropCard(const Car& car) {
    const auto saved = Progress::cars().ReturnCar(car.ID);
    if (saved && saved->ActiveLevel_Upgrade >= CarsUpgrades::Instance().GetMaxLevelUpgrade(car.ID)) return false; // fully upgraded
    return !car.canDropCardIfCarBayed || (saved && saved->Buyed);
}

const std::string& CarsData::GetRandomCarPreloaderIco() const {
    std::vector<const std::string*> icons;
    for (const Car& car : Cars)
        if (!car.preloaderIco.empty()) icons.push_back(&car.preloaderIco);
    if (icons.empty()) throw std::out_of_range("List == 0");
    return *icons[size_t(Random::Range(0, int(icons.size())))];
}
const std::string& CarsData::GetCarPreloaderIcoById(int id) const {
    if (const Car* car = FindRow(Cars, [&](const Car& each) { return each.ID == id; })) return car->preloaderIco;
    throw std::out_of_range(Format("Can't find car by this({}) id", id));
}

Prices CarsUpgrades::Car::GetUpgradePrices(int levelIndex) const {
    const Upgrade& step = Upgrades.at(size_t(levelIndex));
    const auto scaled = [&](int price) { return PriceMultiplier == 1 ? price : int(PriceMultiplier * float(price)); };
    return {scaled(step.Currency), scaled(step.Alloy), scaled(step.Chems), scaled(step.Energycell), scaled(step.Electronics)};
}

int CarsUpgrades::Car::GetCountUpgradesBy(int level, CarsUpgrades::Type type) const {
    int count = 0;
    for (int i = 0; i < std::min(level, int(Upgrades.size())); ++i) count += int(std::ranges::count(Upgrades[size_t(i)].List, type));
    return count;
}

int CarsUpgrades::Car::GetIndexUpgradeLevelUnlockedSlot(EquipmentType slotType, int slotIndex) const {
    const CarsUpgrades::Type type = Convert(slotType);
    int opened = -1;
    for (size_t i = 0; i < Upgrades.size(); ++i)
        if (std::ranges::count(Upgrades[i].List, type) > 0 && ++opened == slotIndex) return int(i);
    throw std::out_of_range(Format("Index of upgrade not found ( SlotType={}, slotIndex={} )", EnumName(slotType), slotIndex));
}

CarsUpgrades::Car* CarsUpgrades::GetCarUpgrades(int id) {
    Car* found = FindRow(Cars, [&](const Car& car) { return car.ID == id; });
    if (!found) Log::Error("ERROR! GetCarUpgrades! ID is wrong! {}", id);
    return found;
}
int CarsUpgrades::GetMaxLevelUpgrade(int id) {
    const Car* ladder = GetCarUpgrades(id);
    return ladder ? int(ladder->Upgrades.size()) : 0;
}

CarsUpgrades::Type CarsUpgrades::Convert(EquipmentType type) {
    switch (type) {
    case EquipmentType::Bomb: return Type::BombSlotUnlock;
    case EquipmentType::Drone: return Type::DronSlotUnlock;
    case EquipmentType::Gadget: return Type::GadgetSlotUnlock;
    case EquipmentType::Turret: return Type::TurretSlotUnlock;
    case EquipmentType::Ram: return Type::RamSlotUnlock;
    case EquipmentType::None: break;
    }
    throw std::invalid_argument("Undefined equipment type");
}

CarUpgradeData GetCarUpgradeData(int carId, int upgradeLevel) {
    CarUpgradeData data;
    const CarsUpgrades::Car* ladder = CarsUpgrades::Instance().GetCarUpgrades(carId);
    for (const auto type : EnumValues<CarsUpgrades::Type>()) data.levels[type] = ladder ? ladder->GetCountUpgradesBy(upgradeLevel, type) : 0;
    return data;
}
