#pragma once

#include "game/data/config/cars.h"
#include "game/data/progress/cars.h"

/// A car's upgrade level and the price of the next upgrade. Stores only the car's id, so every call returns current values.
class CarInfoModel {
public:
    CLASS_ENUM(UpgradeButtons, UpgradeByResources, UpgradeByCards, UpgradeDeActive)

    explicit CarInfoModel(int carId) : carId(carId) {}

    Progress::Cars::Car& ProgressCar() const { return *Progress::cars().ReturnCar(carId); }
    const CarsData::Car& CarConfig() const { return *CarsData::Instance().GetCarData(carId); }
    const CarsUpgrades::Car& CarUpgradeConfig() const { return *CarsUpgrades::Instance().GetCarUpgrades(carId); }
    const std::string& CarName() const { return CarConfig().Name; }
    bool IsBuyed() const { return ProgressCar().Buyed; }

    int CurrentIndexLevelUpgrade() const { return ProgressCar().ActiveLevel_Upgrade; }
    int MaxIndexLevelUpgrade() const { return int(CarUpgradeConfig().Upgrades.size()); }
    bool IsMaxUpgraded() const { return CurrentIndexLevelUpgrade() >= MaxIndexLevelUpgrade(); }
    /// Throws when the car is fully upgraded.
    Prices NeedResourcesToUpgrade() const { return CarUpgradeConfig().GetUpgradePrices(CurrentIndexLevelUpgrade()); }
    int CurrentCards() const { return ProgressCar().UpgradeCards_Count; }
    int NeedCardsToUpgrade() const { return ProgressCar().GetCardPriceUpgrade(); }

    bool IsCanUpgradeByCards() const;
    bool IsCanUpgradeByResources() const;
    bool IsCanUpgrade() const { return UpgradeButtonType() != UpgradeButtons::UpgradeDeActive; }
    /// How the next upgrade is paid for. Cards take precedence over resources.
    UpgradeButtons UpgradeButtonType() const;
    /// Whether the upgrade lesson can use this car. The lesson teaches paying with resources, not with cards.
    bool IsForLesson() const { return IsBuyed() && UpgradeButtonType() == UpgradeButtons::UpgradeByResources; }

    int carId;
};
