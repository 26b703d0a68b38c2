#pragma once

#include "game/contracts/actors.h"
#include "game/data/config/cars.h"
#include "game/data/equipment_slot.h"
#include "game/data/progress/cars.h"

class ICarData {
public:
    virtual ~ICarData() = default;
    virtual int CarId() const = 0;
    virtual const CarUpgradeData& Upgrades() const = 0;
};

class BaseCarData : public ICarData {
public:
    BaseCarData(int carId, int upgradeLevel) : BaseCarData(carId, GetCarUpgradeData(carId, upgradeLevel)) {}
    BaseCarData(Cars carType, int upgradeLevel);
    BaseCarData(int carId, CarUpgradeData upgrades) : _carId(carId), _upgrades(std::move(upgrades)) {}
    int CarId() const override { return _carId; }
    const CarUpgradeData& Upgrades() const override { return _upgrades; }

private:
    int _carId;
    CarUpgradeData _upgrades;
};
/// A car of the saved game, with its current upgrades.
class ProgressCarData : public BaseCarData {
public:
    explicit ProgressCarData(const Progress::Cars::Car& car) : BaseCarData(car.ID, car.ActiveLevel_Upgrade) {}
};

/// A driver in a level or match: car, upgrades, team and equipment. A snapshot that doesn't follow later changes.
class IPlayerModel {
public:
    virtual ~IPlayerModel() = default;
    virtual const ICarData& CarData() const = 0;
    virtual Teams Team() const = 0;
    virtual const EquipmentSlots& EquipmentsSlots() const = 0;
    virtual EquipmentSlots GetSlotsBy(EquipmentType equipmentType) const = 0;

    static EquipmentSlots FilterByBusy(EquipmentSlots slots);
    /// Returns the filled slots whose item has that unlock type.
    static EquipmentSlots FilterByUnlockType(EquipmentSlots slots, GadgetUnlockType unlockType);
};

class BasePlayerModel : public IPlayerModel {
public:
    BasePlayerModel(std::shared_ptr<ICarData> carData, Teams team) : _carData(std::move(carData)), _team(team) {}
    const ICarData& CarData() const override { return *_carData; }
    Teams Team() const override { return _team; }
    const EquipmentSlots& EquipmentsSlots() const override { return _equipmentsSlots; }
    EquipmentSlots GetSlotsBy(EquipmentType equipmentType) const override;
    void SetSlots(EquipmentSlots slots) { _equipmentsSlots = std::move(slots); }

private:
    std::shared_ptr<ICarData> _carData;
    Teams _team;
    EquipmentSlots _equipmentsSlots;
};
/// The player's own car with its equipment.
class ProgressPlayerModel : public BasePlayerModel {
public:
    ProgressPlayerModel(Teams team, const Progress::Cars::Car& car, const Progress::Equipments& equipments);
};
