#pragma once

#include "game/garage/garage_ui.h"

/// The player's cars: which one he looks at, which one he drives, and what he does for them.
class GarageCars : public GarageSection {
public:
    Category Opens() const override { return Category::Cars; }
    void Open() override;
    void Refresh() override;
    FIELDS_OF(GarageSection)

protected:
    void OnFirstFrame() override;

private:
    /// The car gets the focus, the panel and the stand.
    void Choose(UIGarageCarItem& item);
    void SelectToPlay();
    void Upgrade(const CarInfoModel& model);
    void OnFunctionButton(const CarFunctionalActiveButtonModel& model, int carId);
    /// Where it is won.
    static void LeadTo(const CarsData::Car& car);
};
