#include "game/weapons/car_gadget.h"

#include "game/data/config/equipment.h"
#include "game/data/config/game_constants.h"

INTERFACE(Car_Gadget)

void Car_Gadget::Init(const AbstractEquipmentUpgrade&, IEquipmentable& equipmentable) {
    _equipmentable = &equipmentable;
    _active = true;
    Open(true);
}
void Car_Gadget::Open(bool open) {
    if (ShowAnimator) ShowAnimator->SetBool(GameConstants::AnimatorParam_IsOn, open);
}
void Car_Gadget::OnEnabled() {
    if (ShowAnimator) ShowAnimator->SetKeepsState(true);
}

void AbstractMountsSystem::Apply(const EquipmentSlots& slots, Teams team) {
    AbstractEquipmentSystem::Apply(slots, team);
    for (auto& mount : Mounts) {
        const auto slot = std::ranges::find(_slots, mount.Slot_ID, [](const auto& each) { return each->slotID; });
        Change(mount, slot == _slots.end() ? EquipmentData() : (*slot)->EquipmentData);
    }
}
void AbstractMountsSystem::Activate(bool active) {
    for (const auto& mount : Mounts)
        if (mount.Gadget && mount.Gadget_ID != EquipmentSlot::UNDEFINED_ID) mount.Gadget->Activate(active);
}
float AbstractMountsSystem::TakeOff() {
    const bool isAny = std::ranges::any_of(Mounts, [](const auto& mount) { return bool(mount.Gadget); });
    for (auto& mount : Mounts) Change(mount, {});
    return isAny ? _timeToFoldUp : 0;
}

void AbstractMountsSystem::Change(ConnectorClass& mount, const EquipmentData& item) {
    if (item.id == mount.Gadget_ID) return;
    mount.Gadget_ID = item.id;
    mount.change.Stop();
    if (!mount.Gadget) return Mount(mount, item);
    mount.Gadget->Activate(false);
    mount.Gadget->Open(false);
    mount.change = Start(MountLater(mount, item));
}
Routine AbstractMountsSystem::MountLater(ConnectorClass& mount, EquipmentData item) {
    co_await Seconds(_timeToFoldUp);
    mount.Gadget->Object().Destroy();
    mount.Gadget = nullptr;
    Mount(mount, item);
}
void AbstractMountsSystem::Mount(ConnectorClass& mount, const EquipmentData& item) {
    if (item.id == EquipmentSlot::UNDEFINED_ID || !mount.Connector) return;
    mount.Gadget = Create(mount, item.id, item.tier);
    if (mount.Gadget) mount.Gadget->SetTeam(Team);
}
