#include "game/data/equipment_loan.h"

#include "engine/scene/frame.h"

#include <algorithm>

namespace {
EquipmentData lent;
const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] { lent = {}; });

std::shared_ptr<EquipmentSlot> SlotFor(const IPlayerModel& model, const EquipmentData& item) {
    const auto slots = model.GetSlotsBy(item.type);
    const auto open = std::ranges::find_if(slots, [](const auto& slot) { return slot->isUnlocked; });
    return open == slots.end() ? nullptr : *open;
}
}

bool EquipmentLoan::HasSlotFor(const IPlayerModel& model, const EquipmentData& item) { return SlotFor(model, item) != nullptr; }

void EquipmentLoan::Take(const EquipmentData& item) { lent = item; }

void EquipmentLoan::Mount(const IPlayerModel& model) {
    const EquipmentData item = std::exchange(lent, {});
    if (item.id < 0) return;
    if (const auto slot = SlotFor(model, item)) slot->Equip(item);
}
