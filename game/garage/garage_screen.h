#pragma once

#include "game/shell/game.h"
#include "game/ui/panel.h"

/// The main screen of a category of the garage.
class GarageScreen : public ScreenPanel {
public:
    static constexpr TopBarParts Parts{.button = TopBarParts::Button::Settings, .leftPanel = true, .resources = true, .missions = true, .shop = true};

    std::optional<TopBarParts> BarParts() const override { return Parts; }
    void Back() override; ///< handled by `Garage_Controller`

    FIELDS_OF(ScreenPanel)
};
