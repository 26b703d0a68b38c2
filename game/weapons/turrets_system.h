#pragma once

#include "game/contracts/items.h"
#include "game/weapons/equipment_system.h"
#include "game/weapons/gun_rotate_platform.h"

/// Mounts a gun on the car's top platform for each turret that the player chose.
class TurretsEquipmentSystem : public AbstractEquipmentSystem {
public:
    EquipmentType Type() const override { return EquipmentType::Turret; }
    void Apply(const EquipmentSlots& turretsSlots, Teams team) override;
    void Activate(bool active) override;
    /// Restarts the search for targets and the shooting.
    void Refresh();
    void StatePossZero();

    FIELDS_OF(AbstractEquipmentSystem, _topGunPlatform)

private:
    Ref<Gun_RotatePlatform> _topGunPlatform;
};
