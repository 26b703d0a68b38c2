#pragma once

#include "game/data/config/cars.h"
#include "game/data/progress/cars.h"

/// How far a car's upgrades are, and what the next step takes. Keeps nothing but the id: every answer is read anew.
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
    /// There is none at the last step.
    Prices NeedResourcesToUpgrade() const { return CarUpgradeConfig().GetUpgradePrices(CurrentIndexLevelUpgrade()); }
    int CurrentCards() const { return ProgressCar().UpgradeCards_Count; }
    int NeedCardsToUpgrade() const { return ProgressCar().GetCardPriceUpgrade(); }

    bool IsCanUpgradeByCards() const;
    bool IsCanUpgradeByResources() const;
    bool IsCanUpgrade() const { return UpgradeButtonType() != UpgradeButtons::UpgradeDeActive; }
    /// What the next step is paid with: cards, where both would do.
    UpgradeButtons UpgradeButtonType() const;
    /// One can learn upgrading with it, which is a lesson about resources.
    bool IsForLesson() const { return IsBuyed() && UpgradeButtonType() == UpgradeButtons::UpgradeByResources; }

    int carId;
};
