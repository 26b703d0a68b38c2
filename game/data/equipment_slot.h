#pragma once

#include "engine/core/fields.h"
#include "game/contracts/enum_forwards.h"

#include <memory>
#include <vector>

/// An item in a car's slot or in a reward: its kind, the id of its row, and its tier.
struct EquipmentData {
    EquipmentType type{};
    int id = -1; ///< -1: no item
    int tier = 1;
    bool operator==(const EquipmentData&) const = default;
    FIELDS(type, id, tier)
};

/// An equipment slot of a car, with its item. An empty slot still has a kind.
class EquipmentSlot {
public:
    static constexpr int UNDEFINED_ID = -1;

    EquipmentSlot(int slotId, EquipmentType type, bool unlocked = false) : EquipmentSlot(slotId, type, unlocked, {type, UNDEFINED_ID, 1}) {}
    EquipmentSlot(int slotId, EquipmentType, bool unlocked, const ::EquipmentData& item)
        : EquipmentData(item), slotID(slotId), isUnlocked(unlocked) {}

    void Equip(const ::EquipmentData& item) { EquipmentData = item; }
    bool IsBusy() const { return EquipmentData.id != UNDEFINED_ID; }

    ::EquipmentData EquipmentData;
    int slotID;
    bool isUnlocked;
};
using EquipmentSlots = std::vector<std::shared_ptr<EquipmentSlot>>;
