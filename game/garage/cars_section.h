#pragma once

#include "game/garage/garage_categories.h"

/// The player's cars.
class GarageCars : public GarageSection {
public:
    Category Opens() const override { return Category::Cars; }
    void Open() override;
    FIELDS_OF(GarageSection)
};
