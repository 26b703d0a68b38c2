#pragma once

#include "game/foundation/abstract_setting.h"

/// The scene's sun: throws shadows if the player wants them.
class DirectionLightController : public AbstractSetting {
public:
    void EnableShadow();
    void DisableShadow();
    void ReInit() override;
    FIELDS_OF(AbstractSetting)
};
