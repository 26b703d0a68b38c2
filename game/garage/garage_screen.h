#pragma once

#include "game/shell/game.h"
#include "game/ui/panel.h"

/// The list of one of the garage's categories.
class GarageScreen : public ScreenPanel {
public:
    static constexpr TopBarParts Parts{.way = TopBarParts::Way::Settings, .isLeft = true, .resources = true, .missions = true, .shop = true};

    std::optional<TopBarParts> BarParts() const override { return Parts; }
    void Back() override; ///< as the garage leads

    FIELDS_OF(ScreenPanel)
};
