#include "game/arena/player_data_generator.h"

#include "engine/core/random.h"
#include "game/contracts/items.h"

namespace {
bool IsDrawn(float percent) { return Random::Range(0.0f, 100.0f) < percent; }
}

namespace ArenaPlayerDataGenerator {
void UnlockSlots(const EquipmentSlots& slots, int count) {
    int opened = 0;
    for (const auto& slot : slots) {
        slot->isUnlocked = true;
        if (++opened == count) break;
    }
}
bool TryEquip(const EquipmentSlots& slots, const EquipmentData& item) {
    const auto free =
        std::ranges::find_if(slots, [&](const auto& slot) { return slot->EquipmentData.type == item.type && slot->isUnlocked && !slot->IsBusy(); });
    if (free == slots.end()) return false;
    (*free)->Equip(item);
    return true;
}

PlayerCarData Generate(const LeaguesConfig::Data& league) {
    const auto* car = &league.availablesCars.at(0);
    for (size_t i = 1; i < league.availablesCars.size(); ++i)
        if (IsDrawn(league.availablesCars[i].percentDrop)) {
            car = &league.availablesCars[i];
            break;
        }
    std::vector<const LeaguesConfig::Data::AvailablesEquipments*> taken;
    for (const auto& item : league.availablesEquipments)
        if (IsDrawn(item.percentDrop)) taken.push_back(&item);
    PlayerCarData made;
    made.CarData = std::make_shared<BaseCarData>(car->type, Random::Range(car->minUpgrade, car->maxUpgrade + 1));

    const auto& data = *CarsData::Instance().GetCarData(made.CarData->CarId());
    const auto& upgrades = made.CarData->Upgrades();
    const auto add = [&](EquipmentType type, int count, CarsUpgrades::Type opens) {
        EquipmentSlots slots;
        for (int id = 0; id < count; ++id) slots.push_back(std::make_shared<EquipmentSlot>(id, type));
        UnlockSlots(slots, int(upgrades.levels.at(opens)));
        std::ranges::copy(slots, std::back_inserter(made.EquipmentsSlots));
    };
    add(EquipmentType::Drone, data.DronesSlotsNum, CarsUpgrades::Type::DronSlotUnlock);
    add(EquipmentType::Gadget, data.GadgetsSlotsNum, CarsUpgrades::Type::GadgetSlotUnlock);
    add(EquipmentType::Ram, data.RamsSlotsNum, CarsUpgrades::Type::RamSlotUnlock);
    add(EquipmentType::Turret, data.TurretsSlotsNum, CarsUpgrades::Type::TurretSlotUnlock);
    add(EquipmentType::Bomb, 1, CarsUpgrades::Type::BombSlotUnlock);

    for (const auto* item : taken) {
        const int tier = item->minTier < item->maxTier ? Random::Range(item->minTier, item->maxTier) : item->minTier;
        TryEquip(made.EquipmentsSlots, {item->type, item->id, tier});
    }
    return made;
}
}
