#pragma once

#include "game/data/player_models.h"

/// What the car takes along without being seen on it stands around it, each item in a place of its own.
class EquipmentStands : public Component {
public:
    /// As many as there are places for. What hasn't stood there before pops up.
    void ReInit(const EquipmentSlots& slots);
    FIELDS_OF(Component, _places)

protected:
    void OnFrame() override;

private:
    std::vector<Ref<Transform>> _places;
    std::vector<EquipmentData> _shown;
    float _grown = 1; // of what is new
};
