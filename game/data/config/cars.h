#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/config/config.h"

#include <array>
#include <map>

ENUM(Cars, BEETLEE, GATOR, ARCHIVER, BERSERKER, TANKOMINATOR, HARVESTER, LOCOMACHINA, MEGALODON, BIGFOOT, BUS, COMPACTOR, MR_DONUT, TRUCKTIMUS,
     HUBERT, MAX)

/// A price in the five currencies.
struct Prices {
    static const std::array<ResourcesType, 5>& ResourcesTypes; // in display order
    int GetResourceByType(ResourcesType type) const { return const_cast<Prices*>(this)->At(type); }
    void SetResourceByType(ResourcesType type, int newValue) { At(type) = newValue; }

    int Ruby = 100, Alloy = 0, Chems = 0, Energycell = 0, Electronics = 0;

private:
    int& At(ResourcesType type);
};

/// The four stats on a car's panel.
struct CarStatsModel {
    float GetStatBy(CarStats stat) const;
    CarStatsModel operator-(const CarStatsModel& other) const {
        return {hp - other.hp, turbo - other.turbo, speed - other.speed, damageEat - other.damageEat};
    }

    float hp = 0, turbo = 0, speed = 0, damageEat = 0;
};

/// Every car that can be owned: how it is unlocked, its equipment slots, and its stats at each upgrade level.
class CarsData : public NamedConfig<CarsData> {
public:
    static constexpr const char* ISNSettingsAssetName = "CarsData_Config";

    struct Car {
        CLASS_ENUM(CarUnlockType, None = -1, ByStars, ByReal, ByDailyBonus, ByWeekly, ByMap, ExclusiveInSpecOffer)
        struct UnlockData {
            CarUnlockType type = CarUnlockType::ByStars;
            std::string unlockCaptionKey;
            FIELDS(type, unlockCaptionKey)
        };

        std::string ShortName() const;
        /// Name of the icon that shows the car from the front.
        std::string Face() const { return "front:" + Ico.substr(Ico.find(':') + 1); }
        std::vector<CarUnlockType> UnlockTypes() const;
        bool IsUnlockedBy(CarUnlockType unlock) const;

        ::Cars type{};
        std::string Name = "New Car", Description = "Description";
        std::string Patch = "Cars/", pathOnlyArt, CarOnMap_Patch = "Cars/map_cars/map_car_01";
        int ID = -1;
        int Price = 0;
        std::vector<UnlockData> unlocks;
        Contracts::Purchaser_v2::Type exlusiveSpecOffer{};
        int NeedStarsToUnlock = 0;
        int CarLockedOn_PackIndex = 0, CarLockedOn_LevelIndex = 0;
        bool ComingSoon = false;
        std::string Ico;
        bool canDropCardIfCarBayed = false, isIncludedUpgradedByResources = true, isIncludedUpgradedByCards = true, CardUpg_CanDropFromBox = true;
        std::string CardUpgIco, specOfferCarIco, preloaderIco;
        int GadgetsSlotsNum = 0, RamsSlotsNum = 0, TurretsSlotsNum = 0, DronesSlotsNum = 0;
        /// `HP[k]` is the car's HP after k upgrades of HP; the other lists work the same way. `Speed` is the square of the top speed;
        /// `Turbo` is consumption, so less is better.
        std::vector<float> HP, DamageEat, Speed, Turbo, Turn, StabilizeMultiplier;

        FIELDS(type, Name, Description, Patch, pathOnlyArt, CarOnMap_Patch, ID, Price, unlocks, exlusiveSpecOffer, NeedStarsToUnlock,
               CarLockedOn_PackIndex, CarLockedOn_LevelIndex, ComingSoon, Ico, canDropCardIfCarBayed, isIncludedUpgradedByResources,
               isIncludedUpgradedByCards, CardUpg_CanDropFromBox, CardUpgIco, specOfferCarIco, preloaderIco, GadgetsSlotsNum, RamsSlotsNum,
               TurretsSlotsNum, DronesSlotsNum, HP, DamageEat, Speed, Turbo, Turn, StabilizeMultiplier)
    };
    using CarUnlockType = Car::CarUnlockType;

    /// Logs an error and returns null for an unknown id.
    Car* GetCarData(int id);
    Car* GetCarData(::Cars carType);
    CarStatsModel GetCarStatsModelBy(int id, int level);
    /// Best value of each stat among all fully upgraded cars, for scaling the stat bars.
    CarStatsModel GetMaxCarStatsModelForAllCars();
    static bool IsInvertedUpgradeStatValue(CarStats stat);
    Car* GetCarUnlockedByKillBoss(int pack, int level);
    static std::vector<Car*> FilterCarsCardUpgCanDropFromBox(std::vector<Car*> cars);
    static std::vector<Car*> FilterCanDropCards(std::vector<Car*> cars);
    /// Whether the player has a use for the car's upgrade cards.
    static bool PredictCanDropCard(const Car& car);
    const std::string& GetRandomCarPreloaderIco() const;
    const std::string& GetCarPreloaderIcoById(int id) const;

    std::vector<Car> Cars;
    FIELDS(Cars)
};

/// The upgrade levels of each car: what each one costs and improves.
class CarsUpgrades : public NamedConfig<CarsUpgrades> {
public:
    static constexpr const char* ISNSettingsAssetName = "CarsUpgrades_Config";

    CLASS_ENUM(Type, none, HP, DamageEat, Speed, Turbo, Turn, Stabilize, GadgetSlotUnlock, RamSlotUnlock, TurretSlotUnlock, DronSlotUnlock,
               BombSlotUnlock, GiftBox_Golden, GiftBox_Silver, GiftBox_Basic, GiftBox_Platinum, GiftBox_Big)

    struct Car {
        struct Upgrade {
            int Currency = 100, Alloy = 0, Chems = 0, Energycell = 0, Electronics = 0;
            std::vector<CarsUpgrades::Type> List = {CarsUpgrades::Type::none};
            FIELDS(Currency, Alloy, Chems, Energycell, Electronics, List)
        };

        Prices GetUpgradePrices(int levelIndex) const;
        int GetCountUpgradesByType(CarsUpgrades::Type type) const { return GetCountUpgradesBy(int(Upgrades.size()), type); }
        /// Counts upgrades of that type among the first `level` levels.
        int GetCountUpgradesBy(int level, CarsUpgrades::Type type) const;
        /// Index of the upgrade level that unlocks that slot. Throws when none does.
        int GetIndexUpgradeLevelUnlockedSlot(EquipmentType slotType, int slotIndex) const;

        bool isUpgradeOnlyByCards = false;
        std::string Name;
        int ID = -1;
        float PriceMultiplier = 1;
        std::vector<Upgrade> Upgrades;
        FIELDS(isUpgradeOnlyByCards, Name, ID, PriceMultiplier, Upgrades)
    };

    Car* GetCarUpgrades(int id);
    int GetMaxLevelUpgrade(int id);
    /// The upgrade type that unlocks a slot for that kind of equipment.
    static Type Convert(EquipmentType type);

    std::vector<Car> Cars;
    FIELDS(Cars)
};

/// How many upgrades of each type a car has.
struct CarUpgradeData {
    std::map<CarsUpgrades::Type, int> levels;
};
/// Counts the car's first `upgradeLevel` upgrades. Every type has an entry.
CarUpgradeData GetCarUpgradeData(int carId, int upgradeLevel);
