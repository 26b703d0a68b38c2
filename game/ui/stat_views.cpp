#include "game/ui/stat_views.h"

#include "engine/core/text.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/localization.h"

COMPONENT(UIStat)
COMPONENT(UICarStatsVizualizer)
COMPONENT(UIEquipmentsStatsVizualizer)

namespace {
float Fraction(float part, float whole) {
    const float fraction = part / whole;
    return std::isfinite(fraction) ? Clamp01(fraction) : 0;
}
float Rounded(float value, int decimals) {
    const float unit = std::pow(10.0f, float(decimals));
    return std::nearbyint(value * unit) / unit;
}
}

std::string UIStat::Round(float value, int decimals) { return StringTable::Number(Rounded(value, decimals)); }

void UIStat::ReInit(const Model& model) {
    // The difference between the numbers as displayed, so that the player's sum is right.
    const float gain = Rounded(model.expected, model.decimals) - Rounded(model.value, model.decimals);
    Number->SetText(Round(model.value, model.decimals));
    Gain->Object().SetActive(gain > 0);
    Gain->SetText("+" + Round(gain, model.decimals));
    Bar->size.x = (Get<Widget>()->size.x - Bar->offset.x) * Fraction(model.top, model.best);
    Bar->value = Fraction(model.value, model.top);
    Bar->second.reset();
    if (gain > 0) Bar->second = Fraction(model.expected, model.top);
}

float UICarStatsVizualizer::ConvertByType(float value, CarStats stat) {
    const float shown = CarsData::IsInvertedUpgradeStatValue(stat) ? 1 / value : value;
    return std::isfinite(shown) ? shown * GameConstants::Instance().GetCarStatKoefBy(stat) : 0;
}

void UICarStatsVizualizer::ReInit(const Model& model) {
    auto& cars = CarsData::Instance();
    const CarStatsModel now = cars.GetCarStatsModelBy(model.carId, model.currentIndexLevelUpgrade),
                        next = cars.GetCarStatsModelBy(model.carId, model.nextIndexLevelUpgrade),
                        top = cars.GetCarStatsModelBy(model.carId, CarsUpgrades::Instance().GetMaxLevelUpgrade(model.carId)),
                        best = cars.GetMaxCarStatsModelForAllCars();
    for (const auto& [stat, row] : _dictStatsByType._keyValuePairs) {
        const auto shown = [stat](const CarStatsModel& stats) { return ConvertByType(stats.GetStatBy(stat), stat); };
        row->ReInit({.value = shown(now), .expected = shown(next), .top = shown(top), .best = shown(best)});
    }
}

void UIEquipmentsStatsVizualizer::OnCreated() {
    _stats._placeHolder = &GetTransform();
    _stats._templateFile = "ui/value";
}

void UIEquipmentsStatsVizualizer::ReInit(const Model& model) {
    _stats.DestroyAll();
    const auto* item = EquipmentsManager::GetAbstractEquipmentBy(model.equipmentType, model.configId);
    if (!item) return;
    for (const auto stat : item->visualizedStats) {
        const auto* look = StatsConfig::Instance().GetStatByType(stat);
        UIStat& row = _stats.CreateNewItem();
        row.Get<Widget>()->size.x = Get<Widget>()->size.x;
        if (look) {
            row.Object().Find("Name")->Get<Text>()->SetText(Localizator::ByKey(look->caption));
            row.Object().Find("Icon")->Get<Image>()->SetPicture("icon:" + look->ico);
            auto& bar = *row.GetInChildren<Bar>();
            std::tie(bar.color, bar.secondColor, bar.track) = std::tie(look->color1, look->color2, look->color3);
        }
        row.ReInit({.value = item->GetStatValueByType(model.currentTier, stat),
                    .expected = item->GetStatValueByType(model.expectedTier, stat),
                    .top = EquipmentsManager::GetLastUpgradeStatValue(*item, stat),
                    .best = EquipmentsManager::GetMaxStatFromAllByType(model.equipmentType, stat),
                    .decimals = 1});
    }
}
