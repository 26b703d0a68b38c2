#include "game/data/player_models.h"

#include "game/data/config/equipment.h"

BaseCarData::BaseCarData(Cars carType, int upgradeLevel)
    : BaseCarData(
          [&] {
              const auto* row = CarsData::Instance().GetCarData(carType);
              if (!row) throw std::out_of_range("no car is a " + EnumName(carType));
              return row->ID;
          }(),
          upgradeLevel) {}

EquipmentSlots IPlayerModel::FilterByBusy(EquipmentSlots slots) {
    std::erase_if(slots, [](const auto& slot) { return !slot->IsBusy(); });
    return slots;
}
EquipmentSlots IPlayerModel::FilterByUnlockType(EquipmentSlots slots, GadgetUnlockType unlockType) {
    std::erase_if(slots, [&](const auto& slot) {
        const auto* row = slot->IsBusy() ? EquipmentsManager::GetAbstractEquipmentBy(slot->EquipmentData.type, slot->EquipmentData.id) : nullptr;
        return !row || row->UnlockType != unlockType;
    });
    return slots;
}

EquipmentSlots BasePlayerModel::GetSlotsBy(EquipmentType equipmentType) const {
    EquipmentSlots slots = _equipmentsSlots;
    std::erase_if(slots, [&](const auto& slot) { return slot->EquipmentData.type != equipmentType; });
    return slots;
}

ProgressPlayerModel::ProgressPlayerModel(Teams team, const Progress::Cars::Car& car, const Progress::Equipments& equipments)
    : BasePlayerModel(std::make_shared<ProgressCarData>(car), team) {
    EquipmentSlots slots;
    for (const auto& [type, saved] : car.GetAllSlots()) {
        slots.push_back(std::make_shared<EquipmentSlot>(saved->slotID, type, saved->isUnlocked));
        const auto item = saved->IsBusy() ? equipments.GetElemBy(saved->progressElemID) : nullptr;
        if (item && item->Config()) slots.back()->Equip({item->type, item->configElemID, item->tier});
    }
    SetSlots(std::move(slots));
}
