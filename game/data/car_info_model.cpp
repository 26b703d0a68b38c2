#include "game/data/car_info_model.h"

#include "game/data/progress/game_section.h"

bool CarInfoModel::IsCanUpgradeByCards() const {
    return !IsMaxUpgraded() && CarConfig().isIncludedUpgradedByCards && ProgressCar().IsCanUpgradeByCards();
}
bool CarInfoModel::IsCanUpgradeByResources() const {
    return !IsMaxUpgraded() && CarConfig().isIncludedUpgradedByResources && Progress::game().IsEnough(NeedResourcesToUpgrade());
}
CarInfoModel::UpgradeButtons CarInfoModel::UpgradeButtonType() const {
    if (IsCanUpgradeByCards()) return UpgradeButtons::UpgradeByCards;
    return IsCanUpgradeByResources() ? UpgradeButtons::UpgradeByResources : UpgradeButtons::UpgradeDeActive;
}
