#pragma once

#include "game/garage/garage_ui.h"

/// The player's cars: browsing, selecting, upgrading and unlocking them.
class GarageCars : public GarageSection {
public:
    Category OwnCategory() const override { return Category::Cars; }
    void Open() override;
    void Refresh() override;
    FIELDS_OF(GarageSection)

protected:
    void OnFirstFrame() override;

private:
    /// Selects the car in the list, shows its information and puts it on the stand.
    void Choose(UIGarageCarItem& item);
    void SelectToPlay();
    void Upgrade(const CarInfoModel& model);
    void OnFunctionButton(const CarFunctionalActiveButtonModel& model, int carId);
    /// Opens the screen where the car can be won.
    static void OpenWhereWon(const CarsData::Car& car);

    bool _isUpgrading = false;
};
