#pragma once

#include "game/foundation/abstract_setting.h"

/// The scene's sun. Casts shadows if the player has enabled them.
class DirectionLightController : public AbstractSetting {
public:
    void EnableShadow();
    void DisableShadow();
    void ReInit() override;
    FIELDS_OF(AbstractSetting)
};
