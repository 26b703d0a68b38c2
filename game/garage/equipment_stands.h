#pragma once

#include "game/data/player_models.h"

/// Places around the car for items that aren't visible on it, such as bombs.
class EquipmentStands : public Component {
public:
    /// Shows as many items of `slots` as there are places around the car. After any change, all of them grow into view.
    void ReInit(const EquipmentSlots& slots);
    FIELDS_OF(Component, _places)

protected:
    void OnFrame() override;

private:
    std::vector<Ref<Transform>> _places;
    std::vector<EquipmentData> _shown;
    float _grown = 1; // scale of the items, 0 to 1
};
