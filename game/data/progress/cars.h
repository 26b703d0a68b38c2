#pragma once

#include "game/data/progress/equipments.h"

/// The garage: which cars the player owns, their upgrades and their equipment.
class Progress::Cars : public Tracked {
public:
    struct Car : Tracked {
        static constexpr int STARTED_LEVEL_OF_CARD = 0, STARTED_ACTIVE_LEVEL_UPGRADE = 0;

        struct SlotData : Tracked {
            static constexpr int UNDEFINE_SLOT_ID = -1;
            bool IsBusy() const { return progressElemID != UNDEFINE_SLOT_ID; }
            void Equip(int progressElemId) { progressElemID = progressElemId; }
            void UnEquip() { progressElemID = UNDEFINE_SLOT_ID; }

            bool isUnlocked = false;
            int slotID = 0;
            int progressElemID = UNDEFINE_SLOT_ID; ///< the item's id in the inventory
            FIELDS(isUnlocked, slotID, progressElemID)
        };
        using Slots = std::vector<std::shared_ptr<SlotData>>;

        /// Applies the next upgrade. Does nothing when the car is fully upgraded.
        void Upgrade();
        bool IsWasUpgraded() const { return ActiveLevel_Upgrade > 0; }
        bool IsWasUpgradedByCards() const { return UpgradeCards_Level > 0; }
        int GetCardPriceUpgrade() const { return UpgradeCards_Level + 1; }
        bool IsCanUpgradeByCards() const { return UpgradeCards_Count >= GetCardPriceUpgrade(); }

        Slots& GetSlotsBy(EquipmentType type);
        const Slots& GetSlotsBy(EquipmentType type) const { return const_cast<Car*>(this)->GetSlotsBy(type); }
        std::shared_ptr<SlotData> GetSlotBy(EquipmentType type, int slotId) const;
        std::vector<std::pair<EquipmentType, std::shared_ptr<SlotData>>> GetAllSlots() const;
        void UnEquip(const Equipments::EquipmentData& item);
        bool IsEquipped(const Equipments::EquipmentData& item) const;
        bool IsEquipped(EquipmentType type) const;
        bool IsEquippedConfigId(const Equipments::EquipmentData& item) const;

        int ID = 0;
        bool Buyed = false;
        int countPlayLevels = 0;
        bool ContetUnlocked_Showed = false;
        int UpgradeCards_Count = 0, UpgradeCards_Level = STARTED_LEVEL_OF_CARD, CurrentRank = 0, ActiveLevel_Upgrade = STARTED_ACTIVE_LEVEL_UPGRADE;
        int HP_Level = 0, DamageEat_Level = 0, Speed_Level = 0, Turbo_Level = 0, Turn_Level = 0, Stabilize_Level = 0;
        Slots bombsSlots, dronesSlots, gadgetsSlots, ramsSlots, turretsSlots;
        Event<int> onUpgraded; ///< argument: the car's id
        FIELDS(ID, Buyed, countPlayLevels, ContetUnlocked_Showed, UpgradeCards_Count, UpgradeCards_Level, CurrentRank, ActiveLevel_Upgrade, HP_Level,
               DamageEat_Level, Speed_Level, Turbo_Level, Turn_Level, Stabilize_Level, bombsSlots, dronesSlots, gadgetsSlots, ramsSlots, turretsSlots)

    private:
        void UnlockNextSlot(EquipmentType type);
    };
    using Slots = Car::Slots;
    using CarList = std::vector<std::shared_ptr<Car>>;

    /// Returns the car's record, and creates it if necessary. Logs an error and returns null for an unknown id.
    std::shared_ptr<Car> ReturnCar(int id);
    std::shared_ptr<Car> GetCarInfo(int id) { return ReturnCar(id); }
    std::shared_ptr<Car> GetCurrentCar();
    std::vector<int> GetIdsBuyedCar() const;
    bool IsBuyedCarFromId(int id) const;
    CarList GetNotBayedCars() const;
    bool IsWasUpgradedAnyCars() const;
    bool IsWasUpgradedAnyCarsByCards() const;
    std::shared_ptr<Car> FindCarEquippedEquipment(const Equipments::EquipmentData& item) const;
    bool IsEquippedEquipmentToSomeCar(const Equipments::EquipmentData& item) const { return FindCarEquippedEquipment(item) != nullptr; }

    static CarList SortByDecendingBuyed(CarList cars, bool buyed);

    static std::shared_ptr<Car::SlotData> FindFreeSlot(const Slots& slots);
    static std::shared_ptr<Car::SlotData> FindUsedSlotByConfigId(const Slots& slots, int configId);
    static Slots FilterByUnlocked(Slots slots);

    CarList List;
    FIELDS(List)
};
